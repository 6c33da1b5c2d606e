#include "data/progress.h"

Table<vexa_table_tech> vexa_table_tech::table = {
    "tech",
    {
        {"room_type", &Row::room_type, "build"},
        {"level", &Row::level},
        {"tech_name", &Row::tech_name, text_id},
        {"desc", &Row::desc, text_id},
        {"image", &Row::image},
        {"progresspicture", &Row::progresspicture},
        {"unlock_lv", &Row::unlock_lv},
        {"unlock_desc", &Row::unlock_desc, text_id},
        {"upgrade_money", &Row::upgrade_money},
        {"upgrade_cd", &Row::upgrade_cd},
        {"disease_all", &Row::disease_all, "disease"},
        {"unlock_disease1", &Row::unlock_disease, "disease"},
        {"cd_rate", &Row::cd_rate},
        {"treat_rate", &Row::treat_rate},
    },
};
