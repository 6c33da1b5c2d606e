// The unions that neighbours found: src/server/town_unions.cpp.
#pragma once

#include <vector>

#include "data/table.h"
#include "data/unions.h"

struct TownUnionRow : TableRow<TownUnionRow> {
    int id;
    std::string_view name;
    std::string_view description;
    std::string_view notice;  // above its chat
    int language;
    int door;
    int level_limit;
    int icon;
    int ground;
    int color;
    int level;                 // when the town begins
    int quests;                // that each member does in a race
    std::vector<int> members;  // neighbours: who leads, a deputy, and all others
    static Table<TownUnionRow> table;

    UnionRules rules() const { return {std::string(description), UnionDoor{door}, level_limit, language}; }
    UnionBadge badge() const { return {icon, ground, color}; }
};
