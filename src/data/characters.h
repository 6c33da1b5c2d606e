// What the characters on the map show, say and look like.
#pragma once

#include <string>

#include "data/table.h"

// When a status shows: staff from 700, patients from 800. The bounds belong to the status.
struct StatusRow : TableRow<StatusRow> {
    int id;
    int min_data;
    int max_data;
    static Table<StatusRow> table;
};

// The bubble of a status, and what a tap on it tells.
struct StatusBubbleRow : TableRow<StatusBubbleRow> {
    int id;
    std::string_view file;
    int action_work;          // frames of the bubble
    int says;                 // what the character says; -1: the tip card below opens
    std::array<int, 3> text;  // the card's title, description and tip
    std::optional<std::string_view> guide_img;
    int button_text;
    int func_button;  // where the card's button leads: 1 and 2 the build menu, else the staff window
    static Table<StatusBubbleRow> table;
};

// The sprite sheets of a look and the frames that each of its animations has, 0 where it has none.
struct LookRow : TableRow<LookRow> {
    int id;  // a staff look, the same x 10 with full gear, a patient kind, or a visitor
    std::string_view path;
    std::string_view file;
    std::string_view file_heal;
    std::string_view action_file;
    std::string_view action_file_heal;
    int action_run;
    int action_idle;
    int action_clear;
    int action_work;
    int action_cure;
    int action_op;
    int action_drink;
    int action_die;
    int action_sit;
    int action_argue;
    int faces;  // how many people of this kind can be told apart
    static Table<LookRow> table;
};

// What the names of pictures end with for one of a model's faces, counted from 0: nothing for the first.
std::string faceName(int model, int face);

// A line of the advisor and when it is due.
struct AdviceRow : TableRow<AdviceRow> {
    int id;
    int message_id;
    int mood;  // the advisor's face: 1 happy, 2 unhappy
    int min_data;
    int max_data;
    int time;
    static Table<AdviceRow> table;
};
