/*
 * Ties the emoji table and three separate lists of masked words to their rows; each list names a
 * single column, word.
 */
#include "data/words.h"

Table<EmojiRow> EmojiRow::table = {
    "emoji",
    {
        {"category", &Row::category},
        {"emoji_name", &Row::emoji_name, text_id},
        {"gif_name", &Row::gif_name},
        {"png_name", &Row::png_name},
    },
};

Table<DirtyRow> DirtyRow::table = {"dirty", {{"word", &Row::word}}};
Table<DirtyWordRow> DirtyWordRow::table = {"dirty_en", {{"word", &Row::word}}};
Table<DirtyNumberRow> DirtyNumberRow::table = {"dirty_num", {{"word", &Row::word}}};
