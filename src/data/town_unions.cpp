/*
 * Ties the columns of town_union to the row's members for the loader, which looks up each entry of
 * members in the table neighbour.
 */
#include "data/town_unions.h"

Table<TownUnionRow> TownUnionRow::table = {
    "town_union",
    {
        {"name", &Row::name},
        {"description", &Row::description},
        {"notice", &Row::notice},
        {"language", &Row::language},
        {"door", &Row::door},
        {"level_limit", &Row::level_limit},
        {"icon", &Row::icon},
        {"ground", &Row::ground},
        {"color", &Row::color},
        {"level", &Row::level},
        {"quests", &Row::quests},
        {"members", &Row::members, "neighbour"},
    },
};
