/*
 * Ties the columns of three tables to the fields of their rows; a column's name may differ from
 * its field's, as data1_add_num does.
 */
#include "data/visitors.h"

// Both fields hold four numbers, yet only the first column of min_data is named by its number.
Table<InspectionCriterionRow> InspectionCriterionRow::table = {
    "inspector",
    {
        {"min_data1", &Row::min_data},
        {"data1_add_num", &Row::data_add_num},
    },
};

Table<VerdictRow> VerdictRow::table = {
    "inspect",
    {
        {"happy_min", &Row::happy_min},
        {"judge_des", &Row::judge_des, text_id},
        {"reward1_type", &Row::reward1_type, item_id},
        {"reward1_data", &Row::reward1_data},
        {"reward2_type", &Row::reward2_type, item_id},
        {"reward2_data", &Row::reward2_data},
    },
};

Table<BuffRow> BuffRow::table = {
    "event",
    {
        {"name", &Row::name, text_id},
        {"desc", &Row::desc, text_id},
        {"image", &Row::image},
    },
};
