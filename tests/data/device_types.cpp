/*
 * Checks how devices are placed in a row, what placed devices do for comfort, when they wear out,
 * and that the table of devices suits the build menu. The first test builds a small piece of land
 * of its own, and its later checks depend on what was put on that land before. The others work on
 * the loaded tables alone.
 */
#include "data/device_types.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "data/map/tiles.h"
#include "data/table.h"

namespace {

struct DeviceTypes : testing::Test {
    static void SetUpTestSuite() { loadTables(std::filesystem::path(GAME_RESOURCES) / "data"); }
};

TEST_F(DeviceTypes, ARowGoesOnWhereItWasBegun) {
    Tiles ground;
    ground.layTiles({40, 40});
    ground.initLandInfo(Land::home, {{0, 0}, {40, 40}});
    constexpr int plant = 400, bed = 405;
    // The step from the tile before to the one just placed gives the direction, and the type gives
    // the width: a plant goes on by 1, a bed by 2. Without a tile before, or with one that isn't
    // next to it, the row goes on along x. At x = 39 the next tile would be 40, outside the land,
    // so the row turns back to 38.
    const struct {
        int type;
        Tile placed;
        std::optional<Tile> before, next;
    } cases[] = {
        {plant, {10, 10}, {}, Tile{11, 10}},
        {plant, {11, 10}, Tile{10, 10}, Tile{12, 10}},
        {plant, {10, 12}, Tile{10, 11}, Tile{10, 13}},
        {bed, {20, 20}, Tile{20, 18}, Tile{20, 22}},
        // Put down somewhere else.
        {plant, {10, 12}, Tile{7, 9}, Tile{11, 12}},
        {plant, {39, 10}, Tile{38, 10}, Tile{38, 10}},
    };
    for (const auto& [type, placed, before, next] : cases)
        EXPECT_EQ(nextInRow(ground, type, placed, before), next) << placed.x << ", " << placed.y;
    // The rectangle is a corner and a size: the room covers x 30 to 32 and y 10 to 12, so the
    // tiles at y = 13 lie right along its edge.
    for (const Tile tile : TileRect{{30, 10}, {3, 3}}) ground.setObjectType(tile, TileType::room);
    EXPECT_EQ(nextInRow(ground, plant, {30, 13}, Tile{29, 13}), (Tile{29, 13})) << "a room would hide it";
    EXPECT_EQ(nextInRow(ground, plant, {31, 13}, Tile{30, 13}), (Tile{32, 13})) << "so it is with the last";
    // With the whole land covered there is no tile left to offer, not even a fallback.
    for (const Tile tile : TileRect{{0, 0}, {40, 40}}) ground.setObjectType(tile, TileType::device);
    EXPECT_EQ(nextInRow(ground, plant, {10, 10}, {}), std::nullopt);
}

// A withered plant is no green, a broken heater still counts, and gardens need nobody.
TEST_F(DeviceTypes, WhatTheyDoForTheSurroundings) {
    constexpr int sun_lamp = 481;  // from the shop of the summer
    const PlacedDevice devices[] = {{400}, {405}, {405, true}, {433},     {401, true},
                                    {430}, {449}, {402},       {sun_lamp}};
    EXPECT_EQ(comfortOf(devices), (Comfort{1 + 4 + 16, 1 + 4 + 2 + 1}));
    const auto& bamboo = *DeviceRow::get(443);
    // The moment counts too: the bamboo lasts 86399 seconds and is worn after exactly 86400.
    // Device 402 doesn't wear out even after a billion.
    EXPECT_FALSE(isWorn(bamboo, 1000, 1000 + 86399));
    EXPECT_TRUE(isWorn(bamboo, 1000, 1000 + 86400));
    EXPECT_FALSE(isWorn(*DeviceRow::get(402), 0, 1'000'000'000));
}

// The build menu reads the devices of a tab by their places, up to the first gap.
TEST_F(DeviceTypes, ThoseForSaleStandWithoutGaps) {
    std::set<int> places;
    for (const DeviceRow& device : DeviceRow::all()) {
        // insert reports false for a place already taken. Devices without tp are not inserted, so
        // they may share a number and leave no gap.
        const bool is_free = !device.tp || places.insert(device.order).second;
        EXPECT_TRUE(is_free) << "two devices at place " << device.order;
        EXPECT_TRUE(!device.cost || device.time) << device.id << " costs repairs but never breaks";
    }
    // The set is sorted, so its last element is the highest place. With places counted from 0 and
    // none taken twice, highest + 1 equals their number; 0, 1, 3 would give 4 against 3.
    EXPECT_EQ(*places.rbegin() + 1, static_cast<int>(places.size()));
}

}  // namespace
