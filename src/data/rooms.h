// The hospital's ground and buildings: lands, rooms, room levels, wallpapers, and the goods of the expansion
// store.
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
