#include "data/help.h"

Table<vexa_table_tips> vexa_table_tips::table = {
    "tips",
    {
        {"category", &Row::category},
        {"question", &Row::question, text_id},
        {"answer", &Row::answer, text_id},
    },
};

Table<vexa_table_system_reward> vexa_table_system_reward::table = {
    "system_reward",
    {
        {"text", &Row::text, text_id},
    },
};
