/*
 * Binds the columns of the neighbour table to the fields of its row; wallpaper1 and plant1 go to
 * arrays of two.
 */
#include "data/neighbours.h"

Table<NeighbourRow> NeighbourRow::table = {
    "neighbour",
    {
        {"name", &Row::name},
        {"face", &Row::face},
        {"run", &Row::run},
        {"level", &Row::level},
        {"days", &Row::days},
        {"top", &Row::top},
        {"wallpaper1", &Row::wallpaper, "wallpaper"},
        {"plant1", &Row::plant, "shop"},
        {"seat", &Row::seat, "shop"},
        {"heater", &Row::heater, "shop"},
        {"drinks", &Row::drinks, "shop"},
    },
};
