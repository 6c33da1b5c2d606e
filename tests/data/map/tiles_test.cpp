/*
 * Checks the grid of tiles that people walk on: finding ways, finding the nearest of several
 * goals, putting things down and taking them away, and the drawing order. The path tests draw a
 * ground with letters as marks and compare length, last tile and number of turns with the expected
 * ones. findNearest() is also held against findPath(), since both must agree on the way to the
 * same goal.
 */
#include "data/map/tiles.h"

#include <gtest/gtest.h>

#include <optional>

#include "data/map/drawn_ground.h"

namespace {

// The path must not be empty. It does not contain the starting tile, so the first direction is
// taken from there, and the first step never counts as a turn.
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
    // Steps exclude the start: from 0, 0 to 4, 2 takes 4 + 2 = 6. The turns are those of the way
    // the search picks, not always the fewest possible: round the room, going up at once, across
    // and down would turn twice, and 3 are expected. The last case shows that nobody steps
    // diagonally between two taken tiles.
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
        // Stops the test on a mismatch, because the lines below read both values.
        ASSERT_EQ(path.has_value(), steps.has_value()) << what;
        if (!path) continue;
        EXPECT_EQ(static_cast<int>(path->size()), *steps) << what;
        EXPECT_EQ(path->back(), to) << what;
        EXPECT_EQ(turnsOf(from, *path), turns) << what;
    }
}

TEST(Tiles, WhoStandsOnTheGoalNeedsNoStep) {
    const DrawnGround drawn({"..."});
    // An empty path means being there already, and no path at all means that there is no way.
    // Callers have to tell the two apart.
    EXPECT_EQ(drawn.ground.findPath({1, 0}, {1, 0}), TilePath());
    EXPECT_EQ(drawn.ground.findPath({1, 0}, {3, 0}), std::nullopt) << "outside the grid";
}

// What is wanted is drawn as b, c and d, and named in this order.
TEST(Tiles, OfManyWantedTheNearestIsFound) {
    // In the second case b is two columns away, but the way round takes 6 steps and c is reached
    // in 3. Where two are as near, the one named first wins. The mark a as the nearest stands for
    // nothing found.
    const struct {
        const char* what;
        std::vector<std::string_view> ground;
        char nearest;
        std::size_t steps;
    } cases[] = {
        {"the nearer one", {"b.a.c", "....."}, 'b', 2},
        {"not the nearer as the crow flies", {"a#b", ".#.", "...", "c.."}, 'c', 3},
        {"the first of two that are as near", {"...c.", "..a..", "...b."}, 'b', 2},
        {"the only one with a way", {"b#a..c"}, 'c', 3},
        {"none has a way", {"b#a#c"}, 'a', 0},
    };
    for (const auto& [what, ground, nearest, steps] : cases) {
        const DrawnGround drawn(ground);
        const Tile from = drawn.marks.at('a').front();
        TilePath wanted;
        for (const char mark : {'b', 'c', 'd'}) {
            // Marks that are not drawn are skipped, so an index into wanted does not always match
            // the letter's position. The result is therefore compared by tile.
            if (drawn.marks.contains(mark)) wanted.push_back(drawn.marks.at(mark).front());
        }
        // Twice, since a search must leave nothing behind for the next one.
        for (int search = 0; search < 2; ++search) {
            const auto found = drawn.ground.findNearest(from, wanted);
            ASSERT_EQ(found.has_value(), nearest != 'a') << what;
            if (!found) continue;
            const Tile goal = drawn.marks.at(nearest).front();
            EXPECT_EQ(wanted[found->which], goal) << what;
            EXPECT_EQ(found->path.size(), steps) << what;
            // The search for many goals must give a way as short, and with as few turns, as the
            // search for that one goal.
            EXPECT_EQ(found->path.size(), drawn.ground.findPath(from, goal)->size()) << what;
            EXPECT_EQ(found->path.back(), goal) << what;
            EXPECT_EQ(turnsOf(from, found->path), turnsOf(from, *drawn.ground.findPath(from, goal))) << what;
        }
    }
}

TEST(Tiles, WhatIsWantedMayBeTakenOrUnderfoot) {
    const DrawnGround drawn({"..#.."});
    const Tile outside = {9, 9}, taken = {2, 0}, behind = {4, 0};
    // The goal itself may be taken, but nobody walks through it: 2, 0 is reached in two steps,
    // while 4, 0 behind it has no way. The tile outside the grid is passed over, and the index
    // still counts it.
    const auto device = drawn.ground.findNearest({0, 0}, std::vector{outside, behind, taken});
    ASSERT_TRUE(device);
    EXPECT_EQ(device->which, 2);
    EXPECT_EQ(device->path, (TilePath{{1, 0}, taken}));
    // The start is wanted twice. The first of the two, index 1, is found with no step to take.
    const auto here = drawn.ground.findNearest({1, 0}, std::vector<Tile>{{0, 0}, {1, 0}, {1, 0}});
    ASSERT_TRUE(here);
    EXPECT_EQ(here->which, 1);
    EXPECT_TRUE(here->path.empty());
    EXPECT_FALSE(drawn.ground.findNearest({0, 0}, {}));
}

TEST(Tiles, WhatIsTakenAwayLeavesTheGroundAsItWas) {
    DrawnGround drawn({".= "});
    Tiles& ground = drawn.ground;
    const Tile floor = {0, 0}, walkway = {1, 0}, open = {2, 0}, outside = {7, -7};
    for (const Tile tile : {floor, walkway, open, outside}) {
        const TileType before = ground.getTileType(tile);
        for (const TileType type : {TileType::litter, TileType::device}) {
            ground.setObjectType(tile, type);
            // Where there is no ground, nothing can be put down, and the type stays none.
            EXPECT_EQ(ground.getTileType(tile), before == TileType::none ? before : type);
        }
        // Setting floor takes the thing away and does not lay floor: the walkway becomes a walkway
        // again, and open ground stays none.
        ground.setObjectType(tile, TileType::floor);
        EXPECT_EQ(ground.getTileType(tile), before);
    }

    // Doors onto a tile are counted: 1 + 1 - 1 leaves one, so the tile is still kept free.
    ground.changeOfficeGates(floor, 1);
    ground.changeOfficeGates(floor, 1);
    ground.changeOfficeGates(floor, -1);
    EXPECT_EQ(ground.getTileType(floor), TileType::door_front) << "another door still opens onto it";
    // The count goes from 1 to 0 and stays there at the second release. Had it fallen to -1, the
    // next door would only bring it back to 0 and the tile would not be marked.
    ground.changeOfficeGates(floor, -1);
    ground.changeOfficeGates(floor, -1);
    ground.changeOfficeGates(floor, 1);
    EXPECT_EQ(ground.getTileType(floor), TileType::door_front) << "a door released twice is gone once";
}

TEST(Tiles, WhatIsLowerOnTheScreenIsDrawnInFront) {
    // The order depends on x + y: 5, 5 with 10 is in front of 5, 6 with 11, and tiles with the
    // same sum share one value.
    EXPECT_GT(Tiles::getZorder({5, 5}), Tiles::getZorder({5, 6}));
    EXPECT_EQ(Tiles::getZorder({5, 6}), Tiles::getZorder({6, 5}));
    // Tiles far outside the land must still keep within the limits, so that they cannot leave the
    // range between 10 and 10000.
    for (const Tile tile : {Tile{-30, -30}, Tile{110, 110}, Tile{-9999, 0}, Tile{9999, 0}}) {
        EXPECT_GT(Tiles::getZorder(tile), 10);
        EXPECT_LT(Tiles::getZorder(tile), 10000);
    }
}

}  // namespace
