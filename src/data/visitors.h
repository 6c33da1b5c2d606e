// The inspector's rules and verdicts, and the activity buffs.
#pragma once

#include "data/table.h"

// One criterion of the inspection: bands of what is counted, and what each adds in tenths of a point.
struct InspectionCriterionRow : TableRow<InspectionCriterionRow> {
    int id;
    std::array<int, 4> min_data;
    std::array<int, 4> data_add_num;
    static Table<InspectionCriterionRow> table;
};

// A verdict of the inspection: the score it takes, in tenths of a point, and what it pays.
struct VerdictRow : TableRow<VerdictRow> {
    int id;
    int happy_min;
    int judge_des;
    int reward1_type;
    int reward1_data;
    int reward2_type;
    int reward2_data;  // gems as they stand; money for each hospital level, below 0 a fine
    static Table<VerdictRow> table;
};

// What an activity buff is called and does.
struct BuffRow : TableRow<BuffRow> {
    int id;
    int name;
    int desc;  // a format with the buff's value, but for 89021 and 89022
    std::string_view image;
    static Table<BuffRow> table;
};
