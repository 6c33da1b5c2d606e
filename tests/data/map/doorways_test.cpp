/*
 * Checks where the doors of rooms and desks lie and which sides can be used. doorwayOf gives the
 * tiles of one side from type and footprint; availableSides and the two reception functions then
 * hold such sides against what stands on the ground. The first test needs no ground, the second
 * changes one ground step by step, and the third draws a fresh one for each case.
 */
#include "data/map/doorways.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "data/map/drawn_ground.h"
#include "data/map/placement.h"
#include "data/table.h"

namespace {

struct DoorwaysTest : testing::Test {
    static void SetUpTestSuite() { loadTables(std::filesystem::path(GAME_RESOURCES) / "data"); }
};

// A wide desk and a room of type 105, whose doors stand on tile 4 in front and on tile 3 elsewhere.
TEST_F(DoorwaysTest, StandWhereTheTableSays) {
    // A rectangle is its lowest tile and its size, so the room covers x 20 to 29 and y 30 to 39.
    const TileRect room = {{20, 30}, {10, 10}}, desk = {{20, 30}, {4, 4}};
    const struct {
        int type;
        TileRect footprint;
        Side side;
        // enter is a tile of the ground; inside and outside count from the corner of the
        // footprint. For the front of the room {20, 30} plus {-1, 4} gives {19, 34}. Front and
        // back lie along x, right and left along y, with right at the lower y.
        Tile enter, inside, outside;
        TileRect front;
    } cases[] = {
        {105, room, Side::front, {19, 34}, {0, 4}, {-1, 4}, {{18, 33}, {2, 3}}},
        {105, room, Side::right, {23, 29}, {3, 0}, {3, -1}, {{22, 28}, {3, 2}}},
        {105, room, Side::left, {23, 40}, {3, 9}, {3, 10}, {{22, 40}, {3, 2}}},
        {105, room, Side::back, {30, 33}, {9, 3}, {10, 3}, {{30, 32}, {2, 3}}},
        {96, desk, Side::front, {19, 31}, {0, 1}, {-1, 1}, {{18, 31}, {2, 2}}},
        {96, desk, Side::right, {22, 29}, {2, 0}, {2, -1}, {{21, 28}, {2, 2}}},
        {96, desk, Side::left, {22, 34}, {2, 3}, {2, 4}, {{21, 34}, {2, 2}}},
        {96, desk, Side::back, {24, 32}, {3, 2}, {4, 2}, {{24, 31}, {2, 2}}},
    };
    for (const auto& [type, footprint, side, enter, inside, outside, front] : cases) {
        const Doorway door = doorwayOf(type, footprint, side);
        EXPECT_TRUE(door.enter == enter && door.inside == inside && door.outside == outside &&
                    door.front == front)
            << type << " " << letterOf(side);
    }
}

// Litter can be swept and a door front is shared, but a walkway has to stay open.
TEST_F(DoorwaysTest, OpenOnlyOntoFreeFloor) {
    Tiles ground;
    ground.layTiles({20, 20});
    ground.initLandInfo(Land::home, {{0, 0}, {20, 20}});
    const TileRect room = {{5, 5}, {10, 10}};
    // Marks the last tile of the door front, not the one people enter by, so the whole front has
    // to be looked at and not just its middle.
    const auto put = [&](Side side, TileType type) {
        const TileRect front = doorwayOf(100, room, side).front;
        ground.setObjectType(front.start + front.size - Tile{1, 1}, type);
    };
    put(Side::left, TileType::litter);
    // The gate count says that another door already opens onto this tile; the back must stay
    // available.
    ground.changeOfficeGates(doorwayOf(100, room, Side::back).enter, 1);
    EXPECT_EQ(availableSides(ground, 100, room),
              (std::vector{Side::left, Side::back, Side::right, Side::front}));
    // The ground keeps what was put before, so from here litter, gate, walkway and device are all
    // in place.
    put(Side::right, TileType::walkway);
    put(Side::front, TileType::device);
    EXPECT_EQ(availableSides(ground, 100, room), (std::vector{Side::left, Side::back}));
    // The floor ends two tiles before the wall.
    EXPECT_EQ(availableSides(ground, 100, {{1, 9}, {10, 10}}), (std::vector{Side::back, Side::right}));
}

TEST_F(DoorwaysTest, ADeskLooksToTheFirstFreeSide) {
    // The desk covers 1 to 4 of a ground of 6 by 6, which leaves a ring one tile wide for its
    // doors.
    const TileRect desk = {{1, 1}, {4, 4}};
    const struct {
        std::vector<std::string_view> ground;
        // The two functions differ in the fourth case. There a room stands on {2, 0}, beside the
        // tile {3, 0} by which the right side is entered: that is enough to rule the side out for
        // the desk itself, but not for its visitors.
        Side own, visited;
    } cases[] = {
        {{"......", ".####.", ".####.", ".####.", ".####.", "......"}, Side::front, Side::front},
        {{"......", ".####.", ".####.", ".####.", "=####.", "......"}, Side::front, Side::front},
        {{"......", ".####.", ".####.", "=####.", "#####.", "......"}, Side::right, Side::right},
        {{"..=...", ".####.", ".####.", "#####.", ".####.", "..#..."}, Side::back, Side::right},
        {{"######", "######", "######", "######", "######", "######"}, Side::none, Side::none},
    };
    for (const auto& [drawn, own, visited] : cases) {
        // The drawing has the highest y on top, so the last string is y 0, the right side of the
        // desk.
        const DrawnGround here(drawn);
        EXPECT_EQ(receptionSide(here.ground, desk), own) << drawn[0];
        EXPECT_EQ(visitedReceptionSide(here.ground, desk), visited) << drawn[0];
    }
}

}  // namespace
