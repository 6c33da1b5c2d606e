/*
 * Runs the path search inside a room on small drawn floor plans and compares whole paths, start
 * tile included. A helper turns the drawing into template cells, then one search object takes
 * every case in turn. The order of tiles is part of the expectation, even where a shorter way
 * exists.
 */
#include "data/map/astar_ex.h"

#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace {

// A room as drawn, the top row with the highest y: a number is what stands on the tile.
RoomTemplate::Tiles room(const std::vector<std::string_view>& rows) {
    // Cells are addressed by x first, so the outer vector has the width of a row and the inner
    // ones the number of rows.
    RoomTemplate::Tiles tiles(rows.front().size(), std::vector<RoomTemplate::Cell>(rows.size()));
    for (std::size_t x = 0; x < tiles.size(); ++x) {
        for (std::size_t y = 0; y < rows.size(); ++y)
            tiles[x][y].objectType = rows[rows.size() - 1 - y][x] - '0';
    }
    return tiles;
}

TEST(AStarEx, PeopleWalkRoundTheFurniture) {
    const struct {
        const char* what;
        std::vector<std::string_view> room;
        Tile start, target;
        // Three outcomes are kept apart: a path, an empty path when no way was found, and nullopt
        // when start and target rule the search out, being equal, outside the room or with
        // furniture on the target.
        std::optional<TilePath> path;
    } cases[] = {
        {"one step", {"00", "00"}, {0, 0}, {1, 0}, {{{0, 0}, {1, 0}}}},
        {"over a corner", {"00", "00"}, {0, 0}, {1, 1}, {{{0, 0}, {1, 1}}}},
        {"not past a table's corner", {"00", "01"}, {0, 0}, {1, 1}, {{{0, 0}, {0, 1}, {1, 1}}}},
        {"over 4 and 5", {"040", "111", "000"}, {0, 2}, {2, 2}, {{{0, 2}, {1, 2}, {2, 2}}}},
        {"out from under furniture", {"000", "100"}, {0, 0}, {2, 0}, {{{0, 0}, {1, 0}, {2, 0}}}},
        {"the first way found, though there is a shorter one",
         {"1000", "1010", "0000", "0000"},
         {3, 3},
         {0, 1},
         {{{3, 3}, {3, 2}, {3, 1}, {2, 1}, {1, 0}, {0, 1}}}},
        {"no way", {"010", "010"}, {0, 0}, {2, 0}, TilePath()},
        {"onto something unknown", {"000", "002"}, {0, 0}, {2, 0}, TilePath()},
        {"onto furniture", {"000", "001"}, {0, 0}, {2, 0}, std::nullopt},
        {"to where one stands", {"000", "000"}, {1, 1}, {1, 1}, std::nullopt},
        {"from outside", {"000", "000"}, {-1, 0}, {1, 1}, std::nullopt},
        {"to the outside", {"000", "000"}, {0, 0}, {3, 0}, std::nullopt},
    };
    // Shared by all cases, so anything left over from one search would spoil the next.
    AStarEx search;
    for (const auto& [what, tiles, start, target, path] : cases)
        EXPECT_EQ(search.findPath(start, target, room(tiles)), path) << what;
}

}  // namespace
