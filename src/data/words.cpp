#include "data/words.h"

Table<vexa_table_emoji> vexa_table_emoji::table = {
    "emoji",
    {
        {"category", &Row::category},
        {"emoji_name", &Row::emoji_name, text_id},
        {"gif_name", &Row::gif_name},
        {"png_name", &Row::png_name},
    },
};

Table<vexa_table_dirty> vexa_table_dirty::table = {"dirty", {{"word", &Row::word}}};
Table<vexa_table_dirty_en> vexa_table_dirty_en::table = {"dirty_en", {{"word", &Row::word}}};
Table<vexa_table_dirty_num> vexa_table_dirty_num::table = {"dirty_num", {{"word", &Row::word}}};
