/*
 * Ties the columns of five tables to the fields of their row types. Each definition gives the
 * table's name, then pairs of a column's name and a member, some of them marked as ids of texts or
 * items. A row's id is in none of the lists, and a column may be called otherwise than its field.
 */
#include "data/devices.h"

Table<DeviceRow> DeviceRow::table = {
    "shop",
    {
        {"name", &Row::name, text_id},
        {"desc", &Row::desc, text_id},
        {"tp", &Row::tp},
        {"order", &Row::order},
        {"type_two", &Row::type_two},
        {"item", &Row::item, item_id},
        {"need_money", &Row::need_money},
        {"unlock_lv", &Row::unlock_lv},
        {"unlock_desc", &Row::unlock_desc, text_id},
        {"time", &Row::time},
        {"cost", &Row::cost},
    },
};

// item1 and num1 are bound to whole arrays of six, not to single numbers.
Table<SafeLevelRow> SafeLevelRow::table = {
    "produce",
    {
        {"unlock_level", &Row::unlock_level},
        {"max_money", &Row::max_money},
        {"money_speed", &Row::money_speed},
        {"max_exp", &Row::max_exp},
        {"exp_speed", &Row::exp_speed},
        {"item1", &Row::item, item_id},
        {"num1", &Row::num},
    },
};

Table<VehicleRow> VehicleRow::table = {
    "vehicle",
    {
        {"name", &Row::name, text_id},
        {"attr_speed", &Row::attr_speed},
        {"attr_money", &Row::attr_money},
        {"cd_cured", &Row::cd_cured},
        {"cd_failed", &Row::cd_failed},
        {"need_num", &Row::need_num},
        {"item_type", &Row::item_type, item_id},
    },
};

// The column names end in 1, but each field is an array with one element for each of the four
// bands.
Table<SurroundingsRow> SurroundingsRow::table = {
    "environment",
    {
        {"min_data1", &Row::min_data},
        {"max_data1", &Row::max_data},
        {"data1_add_num", &Row::data_add_num},
    },
};

Table<LifeValueRow> LifeValueRow::table = {
    "environment2",
    {
        {"data_add_num1", &Row::data_add_num},
        {"time", &Row::time},
    },
};
