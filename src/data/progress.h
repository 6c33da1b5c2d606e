// What a hospital grows by: the tutorial, its levels, its goals, and the research that opens diseases.
#pragma once

#include <cstdint>

#include "data/table.h"

// A level of a treatment room's research. The id is 7000 + 100 x (room type - 200) + the level, so that the
// next level is the next id; a line ends where that has no row.
struct ResearchRow : TableRow<ResearchRow> {
    int id;
    int room_type;
    int level;
    int tech_name;
    int desc;
    std::string_view image;
    int unlock_lv;                      // the hospital level from which this level can be reached
    int upgrade_money;                  // what the way from here to the next level costs
    int upgrade_cd;                     // and how many seconds it takes
    std::vector<int> disease_all;       // what the rooms can treat by now
    std::array<int, 2> unlock_disease;  // what this level adds to it
    int cd_rate;                        // how much faster the rooms work, in hundredths of a percent
    static Table<ResearchRow> table;

    static constexpr int first_room = 200, last_room = 210;
};

// A step of the tutorial: what the nurse says about something that is to be done now.
struct GuideRow : TableRow<GuideRow> {
    int id;
    std::string_view task;
    int room;  // the type that it is about, 0 for any
    int content;
    static Table<GuideRow> table;
};

// How far the player is: before the first step, and beyond the last one.
inline constexpr int tutorial_begins = 70000, tutorial_is_over = 70029;

// The tutorial step that something in the hospital opens.
struct GuideTriggerRow : TableRow<GuideTriggerRow> {
    int id;
    int step;
    static Table<GuideTriggerRow> table;
};

// A goal of the chain that opens at level 6: three things to reach, and up to three rewards.
struct GoalRow : TableRow<GoalRow> {
    int id;                     // its last two digits are the goal's number
    std::array<int, 3> tp;      // what is counted
    std::array<int, 3> target;  // up to where: rates in hundredths of a percent, a stage as its number x 100
    std::array<int, 3> desc;    // a format with the amount
    std::array<int, 3> reward;
    std::array<int, 3> num;
    static Table<GoalRow> table;
};

// What a hospital level takes, opens and pays.
struct HospitalLevelRow : TableRow<HospitalLevelRow> {
    int id;
    std::int64_t exp;  // from this level to the next
    std::array<int, 3> unlock_room;
    int unlock4;  // research
    int unlock5;  // what reaching the level pays, with num5, and the same once more
    int num5;
    int unlock6;
    int num6;
    static Table<HospitalLevelRow> table;
};
// No further level comes after it.
bool isTopLevel(int level);
// How much of the way to the next level is done, in percent. Nothing for a level that there isn't, or for
// more experience than it takes: the next level is on its way.
std::optional<float> levelShare(int level, std::int64_t experience);

// What a praise pays at a hospital level, and what all rewards in experience grow by.
struct MissionPayRow : TableRow<MissionPayRow> {
    int id;
    int thank_exp;
    int thank_money;
    int exp_level;  // the level as rewards in experience count it: later ones for more
    // Daily quests whose number the server chooses pay some hundreds of each: a few minutes of play.
    int quest_exp;
    int quest_money;
    // What a minute brings while a hospital is left to itself, from the first challenge on.
    int minute_exp;
    int minute_money;
    static Table<MissionPayRow> table;
};
