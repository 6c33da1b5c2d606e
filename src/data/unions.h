// What unions live on: the quests of a race, its prizes, the levels of a union and the grades of its members.
#pragma once

#include "data/table.h"

// What a union needs to rise from a level, and what its members have from it there.
struct vexa_table_lmlevel : TableRow<vexa_table_lmlevel> {
    int id;
    int exp;
    int diamond;  // gems that its members donate
    int level;
    std::array<int, 6>
        quanyi;  // [1] more patient transfers, [3] more patients with traits, [5] cure ability in percent
    static Table<vexa_table_lmlevel> table;
};

// A grade of a union member, held below exp points of contribution.
struct vexa_table_lmpinji : TableRow<vexa_table_lmpinji> {
    int id;
    int pinji;
    int exp;
    static Table<vexa_table_lmpinji> table;

    static const vexa_table_lmpinji& of(int contribution);
    // The picture of a grade: one of eight titles, with one to five stars.
    int title() const { return (pinji + 4) / 5; }
    int stars() const { return (pinji + 4) % 5 + 1; }
};

// A choice among the prizes of a race. The thousands of its id are the tier, 1 to 7.
struct vexa_table_lmreward : TableRow<vexa_table_lmreward> {
    int id;
    int reward;
    int num;
    int type;  // 1 currencies and cards, 2 equipment, 3 runes and books
    static Table<vexa_table_lmreward> table;
};
