/*
 * Ties the columns of the tips table to the fields of HelpRow.
 */
#include "data/help.h"

Table<HelpRow> HelpRow::table = {
    "tips",
    {
        {"category", &Row::category},
        {"question", &Row::question, text_id},
        {"answer", &Row::answer, text_id},
    },
};
