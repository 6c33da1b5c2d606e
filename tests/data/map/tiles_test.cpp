#include "data/map/tiles.h"

#include <gtest/gtest.h>

#include <optional>

#include "data/map/drawn_ground.h"

namespace {

int turnsOf(Tile from, const TilePath& path) {
    int turns = 0;
    Tile way = path.front() - from;
    for (std::size_t i = 1; i < path.size(); ++i) {
        const Tile next = path[i] - path[i - 1];
        turns += next != way;
        way = next;
    }
    return turns;
}

TEST(Tiles, PeopleTakeTheShortestWayAndTurnSeldom) {
    const struct {
        const char* what;
        std::vector<std::string_view> ground;
        std::optional<int> steps;
        int turns;
    } cases[] = {
        {"across free floor", {"....b", ".....", "a...."}, 6, 1},
        {"straight on", {".....", "a...b", "....."}, 4, 0},
        {"round a room", {".....", "a.#.b", "..#.."}, 6, 3},
        {"over walkways and litter", {"#####", "a=~=b", "#####"}, 4, 0},
        {"out of a room and into one", {"#a#", "...", "#b#"}, 2, 0},
        {"nowhere", {"a#b", "##.", "..."}, std::nullopt, 0},
        {"not over open ground", {"a b", "   ", "..."}, std::nullopt, 0},
        {"nor past the corner of two rooms", {"#b", "a#"}, std::nullopt, 0},
    };
    for (const auto& [what, ground, steps, turns] : cases) {
        const DrawnGround drawn(ground);
        const Tile from = drawn.marks.at('a').front(), to = drawn.marks.at('b').front();
        const auto path = drawn.ground.findPath(from, to);
        ASSERT_EQ(path.has_value(), steps.has_value()) << what;
        if (!path) continue;
        EXPECT_EQ(static_cast<int>(path->size()), *steps) << what;
        EXPECT_EQ(path->back(), to) << what;
        EXPECT_EQ(turnsOf(from, *path), turns) << what;
    }
}

TEST(Tiles, WhoStandsOnTheGoalNeedsNoStep) {
    const DrawnGround drawn({"..."});
    EXPECT_EQ(drawn.ground.findPath({1, 0}, {1, 0}), TilePath());
    EXPECT_EQ(drawn.ground.findPath({1, 0}, {3, 0}), std::nullopt) << "outside the grid";
}

TEST(Tiles, WhatIsTakenAwayLeavesTheGroundAsItWas) {
    DrawnGround drawn({".= "});
    tiles& ground = drawn.ground;
    const Tile floor = {0, 0}, walkway = {1, 0}, open = {2, 0}, outside = {7, -7};
    for (const Tile tile : {floor, walkway, open, outside}) {
        const TileType before = ground.getTileType(tile);
        for (const TileType type : {TileType::litter, TileType::device}) {
            ground.setObjectType(tile, type);
            EXPECT_EQ(ground.getTileType(tile), before == TileType::none ? before : type);
        }
        ground.setObjectType(tile, TileType::floor);
        EXPECT_EQ(ground.getTileType(tile), before);
    }

    ground.changeOfficeGates(floor, 1);
    ground.changeOfficeGates(floor, 1);
    ground.changeOfficeGates(floor, -1);
    EXPECT_EQ(ground.getTileType(floor), TileType::door_front) << "another door still opens onto it";
    ground.changeOfficeGates(floor, -1);
    ground.changeOfficeGates(floor, -1);
    ground.changeOfficeGates(floor, 1);
    EXPECT_EQ(ground.getTileType(floor), TileType::door_front) << "a door released twice is gone once";
}

TEST(Tiles, WhatIsLowerOnTheScreenIsDrawnInFront) {
    EXPECT_GT(tiles::getZorder({5, 5}), tiles::getZorder({5, 6}));
    EXPECT_EQ(tiles::getZorder({5, 6}), tiles::getZorder({6, 5}));
    for (const Tile tile : {Tile{-30, -30}, Tile{110, 110}, Tile{-9999, 0}, Tile{9999, 0}}) {
        EXPECT_GT(tiles::getZorder(tile), 10);
        EXPECT_LT(tiles::getZorder(tile), 10000);
    }
}

}  // namespace
