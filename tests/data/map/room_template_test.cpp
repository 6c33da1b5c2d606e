/*
 * Checks how a room's tile map becomes a RoomTemplate: the drawing order of its tiles, the tiles
 * its furniture blocks, and the places where people stand. roomWith() wraps objects in a small
 * map, and read() parses that text and passes it on to readRoomTemplate().
 */
#include "data/map/room_template.h"

#include <gtest/gtest.h>

#include <set>
#include <string>
#include <utility>

#include "engine/tilemap.h"
#include "log_lines.h"

namespace {

std::string roomWith(const std::string& objects) {
    return R"(<map width="8" height="8" tilewidth="32" tileheight="16"><objectgroup name="object">)" +
           objects + "</objectgroup></map>";
}

// The text must parse as a tile map, as the result is used unchecked. An empty return therefore
// means that the template was refused.
std::optional<RoomTemplate> read(const std::string& text) {
    return readRoomTemplate(*engine::readTileMap(text, "room.tmx"), "room.tmx");
}

TEST(RoomTemplate, NumbersItsTilesFromTheFarthestCorner) {
    const RoomTemplate room = *read(roomWith(""));
    // Numbers run along diagonals of equal x + y, the larger y first. The seven diagonals before x
    // + y = 7 hold 1 + 2 + ... + 7 = 28 tiles, so 0, 7 gets 29 and 7, 0 gets 36.
    const struct {
        Tile tile;
        int zorder;
    } cases[] = {{{7, 7}, 1}, {{6, 7}, 2}, {{7, 6}, 3}, {{0, 7}, 29}, {{7, 0}, 36}, {{0, 0}, 64}};
    for (const auto& [tile, zorder] : cases)
        EXPECT_EQ(room.tile[tile.x][tile.y].zorder, zorder) << tile.x << "," << tile.y;
}

TEST(RoomTemplate, TakesFurnitureAndPlaces) {
    // Both axes count 16 pixels to a tile, are swapped, and run back from 7. The desk at 64, 80 is
    // at 4, 5 on the map and two tiles wide, which gives 2, 3 and 2, 2 in the room.
    const RoomTemplate room = *read(roomWith(R"(
        <object name="desk" type="block" x="64" y="80" width="32" height="16"/>
        <object name="doctor_position_1" x="16" y="112" width="16" height="16"/>
        <object name="patient_position_1" x="112" y="96" width="16" height="16"/>
        <object name="patient_cure_1" x="96" y="96" width="16" height="16"/>)"));
    std::set<std::pair<int, int>> blocked;
    for (int x = 0; x < 8; ++x) {
        for (int y = 0; y < 8; ++y) {
            if (room.tile[x][y].objectType == RoomTemplate::Cell::blocked) blocked.insert({x, y});
        }
    }
    EXPECT_EQ(blocked, (std::set<std::pair<int, int>>{{2, 2}, {2, 3}}));
    ASSERT_EQ(room.member_pos.size(), 1);
    EXPECT_EQ(room.member_pos[0].idle, (Tile{0, 6}));
    EXPECT_FALSE(room.member_pos[0].cure);
    ASSERT_EQ(room.room_pos.size(), 1);
    EXPECT_EQ(room.room_pos[0].idle, (Tile{1, 0}));
    EXPECT_EQ(room.room_pos[0].cure, (Tile{1, 1}));
}

TEST(RoomTemplate, RefusesWhatStandsOutside) {
    // Has to exist before the reads, so that it catches the one line each refusal logs: a desk
    // from column 7 that is two wide, and a map without an object layer.
    const ErrorLines errors;
    EXPECT_FALSE(
        read(roomWith(R"(<object name="desk" type="block" x="112" y="0" width="32" height="16"/>)")));
    EXPECT_FALSE(read(R"(<map width="8" height="8" tilewidth="32" tileheight="16"/>)"));
    EXPECT_EQ(errors.size(), 2);
}

}  // namespace
