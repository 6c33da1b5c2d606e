// The hospital's ground and buildings: lands, room types and their levels, wallpapers, and the goods of the
// expansion store.
#pragma once

#include "data/table.h"

// A part of the map that is opened with land cards.
struct vexa_table_land : TableRow<vexa_table_land> {
    int id;
    std::vector<std::string_view>
        land;  // the rectangles of the map's object group "land" that it consists of
    int unlock_level;
    std::array<int, 3> item;  // the blue, yellow and purple card
    std::array<int, 3> num;   // how many of each, always the same
    int unlock_desc;
    static Table<vexa_table_land> table;
};

// A room type: 94 to 99 reception desks (99 is for sale, the others are gifts), 100 to 109 diagnosis, 200 to
// 210 treatment, 300 and up for staff and comfort.
struct vexa_table_build : TableRow<vexa_table_build> {
    int id;
    int name;
    int desc;
    int type_desc;  // the caption of its tab in the build menu
    int tp;         // the tab: 1 diagnosis, 2 treatment, 3 other facilities
    int unlock_lv;
    int unlock_desc;  // what a locked room says, a format with unlock_lv
    int need_money;   // its price, in item
    int item;
    int build_cd;            // seconds
    int heal_money;          // what one visit of a patient pays, before all factors
    int exp;                 // the hospital experience of one visit
    int employ_worktype;     // who works here: 1 doctor, 2 nurse, 0 nobody
    int lang_id;             // and what they are called
    int skill;               // what staff of another kind are told
    std::vector<int> image;  // the portraits of the patients who are treated here
    int building_x;          // its size in tiles
    int building_y;
    int f;  // where the middle of a door on the front, left, back and right wall stands, in tiles
    int l;
    int b;
    int r;
    int work_cd;  // seconds of one visit to the toilet
    static Table<vexa_table_build> table;
};
