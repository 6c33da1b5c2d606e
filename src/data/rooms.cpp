/*
 * Ties the tables of lands, room types, room levels and wallpapers to their row types; prices and
 * upgrades are worked out from these rows elsewhere.
 */
#include "data/rooms.h"

Table<LandRow> LandRow::table = {
    "land",
    {
        {"land", &Row::land},
        {"unlock_level", &Row::unlock_level},
        {"item1", &Row::item, item_id},
        {"num1", &Row::num},
        {"unlock_desc", &Row::unlock_desc, text_id},
    },
};

// need_money means coins or gems depending on item, so the two must be changed together. A
// heal_money of 0 also keeps the price of further rooms of the type from rising.
Table<RoomTypeRow> RoomTypeRow::table = {
    "build",
    {
        {"name", &Row::name, text_id},
        {"desc", &Row::desc, text_id},
        {"type_desc", &Row::type_desc, text_id},
        {"tp", &Row::tp},
        {"unlock_lv", &Row::unlock_lv},
        {"unlock_desc", &Row::unlock_desc, text_id},
        {"need_money", &Row::need_money},
        {"item", &Row::item, item_id},
        {"build_cd", &Row::build_cd},
        {"heal_money", &Row::heal_money},
        {"exp", &Row::exp},
        {"employ_worktype", &Row::employs},
        {"lang_id", &Row::lang_id, text_id},
        {"skill", &Row::skill, text_id},
        {"image", &Row::image},
        {"building_x", &Row::building_x},
        {"building_y", &Row::building_y},
        {"f", &Row::f},
        {"l", &Row::l},
        {"b", &Row::b},
        {"r", &Row::r},
    },
};

// cost, cd and unlock belong to the level that is reached, not the one that is left: going from 4
// to 5 in room type 103 reads row 10305. Ids must keep to that pattern, since of() computes them.
Table<RoomLevelRow> RoomLevelRow::table = {
    "buildup",
    {
        {"work_cd", &Row::work_cd},
        {"money", &Row::money},
        {"exp", &Row::exp},
        {"ability", &Row::ability},
        {"energy_staff", &Row::energy_staff},
        {"mood_staff", &Row::mood_staff},
        {"exp1", &Row::exp1},
        {"patient_mood", &Row::patient_mood},
        {"patient_warm", &Row::patient_warm},
        {"patient_water", &Row::patient_water},
        {"patient_die", &Row::patient_die},
        {"cost", &Row::cost},
        {"cd", &Row::cd},
        {"unlock", &Row::unlock},
    },
};

Table<WallpaperRow> WallpaperRow::table = {
    "wallpaper",
    {
        {"price", &Row::price},
        {"wallpaper_img", &Row::wallpaper_img},
        {"wallpaper_pvr", &Row::wallpaper_pvr},
    },
};
