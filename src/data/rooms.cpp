#include "data/rooms.h"

Table<vexa_table_land> vexa_table_land::table = {
    "land",
    {
        {"land", &Row::land},
        {"unlock_level", &Row::unlock_level},
        {"item1", &Row::item, item_id},
        {"num1", &Row::num},
        {"unlock_desc", &Row::unlock_desc, text_id},
    },
};
