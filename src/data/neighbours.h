// The hospitals that the server leads itself: src/server/neighbours.cpp.
#pragma once

#include <array>

#include "data/table.h"

// One of them, and the taste of whoever runs it.
struct NeighbourRow : TableRow<NeighbourRow> {
    int id;
    std::string_view name;
    int face;
    int run;                       // whose hospital it is, of those that are kept
    int level;                     // when the town begins
    int days;                      // for the next one
    int top;                       // where it has all it wants
    std::array<int, 2> wallpaper;  // of the treatment rooms, and of all others
    // Devices, in place of the plain ones of their kinds. The plants stand in turn.
    std::array<int, 2> plant;
    int seat;
    int heater;
    int drinks;
    static Table<NeighbourRow> table;
};
