#include "data/unions.h"

#include <algorithm>

Table<vexa_table_lmlevel> vexa_table_lmlevel::table = {
    "lmlevel",
    {
        {"exp", &Row::exp},
        {"diamond", &Row::diamond},
        {"level", &Row::level},
        {"quanyi_1", &Row::quanyi},
    },
};

Table<vexa_table_lmpinji> vexa_table_lmpinji::table = {
    "lmpinji",
    {
        {"pinji", &Row::pinji},
        {"exp", &Row::exp},
    },
};

Table<vexa_table_lmreward> vexa_table_lmreward::table = {
    "lmreward",
    {
        {"reward", &Row::reward, item_id},
        {"num", &Row::num},
        {"type", &Row::type},
    },
};

const vexa_table_lmpinji& vexa_table_lmpinji::of(int contribution) {
    const auto grades = get_all_data();
    const auto grade =
        std::ranges::find_if(grades, [&](const Row& grade) { return contribution < grade.exp; });
    return grade != grades.end() ? *grade : grades.back();
}
