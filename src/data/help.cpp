#include "data/help.h"

Table<vexa_table_tips> vexa_table_tips::table = {
    "tips",
    {
        {"category", &Row::category},
        {"question", &Row::question, text_id},
        {"answer", &Row::answer, text_id},
    },
};
