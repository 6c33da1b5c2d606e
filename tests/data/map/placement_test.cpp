/*
 * Checks on small drawn grounds where a room may stand, where furniture is out of the way, and
 * whether a footprint can be reached. The footprint is usually drawn as x and turned into a
 * rectangle by footprintOf(), then handed to isBlocked(), standsAside() or isReachable(). The
 * bottom row of a drawing is y 0, so a smaller y lies further down in the text.
 */
#include "data/map/placement.h"

#include <gtest/gtest.h>

#include "data/map/drawn_ground.h"

namespace {

// What is drawn as x, from the lowest corner to the highest.
TileRect footprintOf(const DrawnGround& drawn) {
    // Needs an x in the drawing, and the x tiles must fill a rectangle. Marks from 1, 1 to 2, 2
    // give a size of 2 by 2, since both ends count.
    const TilePath& tiles = drawn.marks.at('x');
    return {tiles.front(), tiles.back() - tiles.front() + Tile{1, 1}};
}

TEST(Placement, ARoomStandsWhereNobodyIsCutOff) {
    // A room is blocked when it parts free tiles that were joined before. Filling a pocket to its
    // end leaves nobody behind and is allowed, while standing before one shuts its tiles in. In
    // the case with one free tile beside it, the tile at the far right was shut in already, so it
    // does not count against the room.
    const struct {
        const char* what;
        std::vector<std::string_view> ground;
        bool blocked;
    } cases[] = {
        {"free floor all around", {".....", ".xx..", ".xx..", "....."}, false},
        {"in a corner of the land", {"xx...", "xx...", ".....", "....."}, false},
        {"across the whole land, which has nothing behind", {"xxxxx", "xxxxx", ".....", "....."}, false},
        {"across the whole land", {".....", "xxxxx", "xxxxx", "....."}, true},
        {"in the only gap between two rooms", {".....", "##x##", "##x##", "....."}, true},
        {"in one of two gaps", {"......", "##x##.", "##x##.", "......"}, false},
        {"before a pocket", {"#####", "#..x.", "#####", "....."}, true},
        {"into a pocket", {"#####", "#xxx.", "#####", "....."}, false},
        {"with one free tile beside it", {"#####", "#xx#.", "##.##", "....."}, false},
        {"at the floor's edge, free on the other three sides", {"...  ", ".xx  ", ".xx  ", "...  "}, false},
        {"closing a corner of the land", {".x...", "#x...", "....."}, true},
    };
    for (const auto& [what, ground, blocked] : cases) {
        const DrawnGround drawn(ground);
        EXPECT_EQ(isBlocked(drawn.ground, footprintOf(drawn)), blocked) << what;
    }
}

// Litter is no obstacle: it moves aside.
TEST(Placement, OnlyFreeUnlockedFloorIsBuiltOn) {
    DrawnGround drawn({".....", ".===.", ".~...", ".#..."});
    Tiles& ground = drawn.ground;
    // Counted from the bottom row: 3 by 2 at 2, 0 covers x 2 to 4 and is free, while at 3, 0 it
    // would reach x 5, beyond the five columns. The single tile at 1, 1 is litter and may be built
    // on.
    const struct {
        TileRect footprint;
        bool blocked;
    } cases[] = {
        {{{2, 0}, {3, 2}}, false}, {{{3, 0}, {3, 2}}, true},  {{{2, -1}, {2, 2}}, true},
        {{{1, 0}, {1, 1}}, true},  {{{1, 1}, {1, 1}}, false}, {{{2, 1}, {2, 2}}, true},
        {{{-1, 0}, {2, 1}}, true}, {{{0, 3}, {2, 1}}, false}, {{{0, 3}, {2, 2}}, true},
    };
    for (const auto& [footprint, blocked] : cases) {
        EXPECT_EQ(isBlocked(ground, footprint), blocked)
            << footprint.size.x << " by " << footprint.size.y << " at " << footprint.start.x << ", "
            << footprint.start.y;
    }
    ground.lockLand(Land::home);
    // The same footprint was free in the first case, so the lock alone makes the difference.
    EXPECT_TRUE(isBlocked(ground, {{2, 0}, {3, 2}}));
}

TEST(Placement, FurnitureStandsAlongAWallInNobodysWay) {
    // A wall behind is not enough: the narrow way has a wall too, but just three rows between its
    // two walls, and the piece would stand in the passage.
    const struct {
        const char* what;
        std::vector<std::string_view> ground;
        bool aside;
    } cases[] = {
        {"at a long wall", {"#######", "...x...", ".......", ".......", "......."}, true},
        {"in a corner", {"#######", "x......", ".......", ".......", "......."}, true},
        {"in the middle of the hall", {".......", ".......", "...x...", ".......", "......."}, false},
        {"in a narrow way", {"#######", "...x...", ".......", ".......", "#######"}, false},
        {"beside the mouth of a way", {"####.##", "...x...", ".......", ".......", "......."}, false},
    };
    for (const auto& [what, ground, aside] : cases) {
        DrawnGround drawn(ground);
        EXPECT_EQ(standsAside(drawn.ground, footprintOf(drawn)), aside) << what;
        // Puts a door's front two tiles below the piece. This turns the first two cases from true
        // to false, and the others must stay false.
        drawn.ground.changeOfficeGates(footprintOf(drawn).start - Tile{0, 2}, 1);
        EXPECT_FALSE(standsAside(drawn.ground, footprintOf(drawn))) << what << ", before a door";
    }
}

TEST(Placement, NobodyStepsOutOverACorner) {
    // In the first drawing the free tile shares an edge with the footprint. In the second it lies
    // at 3, 2 and touches the x at 2, 1 by its corner alone.
    const DrawnGround beside({"####", "#xx.", "####"}), corner({"###.", "#xx#", "####"});
    EXPECT_TRUE(isReachable(beside.ground, footprintOf(beside)));
    EXPECT_FALSE(isReachable(corner.ground, footprintOf(corner)));
}

}  // namespace
