#include "app/config/room_template.h"

#include <set>
#include <utility>

#include "app/config/game_config.h"
#include "app/map/path_manager.h"
#include "data/devices.h"
#include "data/rooms.h"
#include "engine/tilemap.h"
#include "game.h"
#include "log_lines.h"

namespace {

std::string roomWith(const std::string& objects) {
    return R"(<map width="8" height="8" tilewidth="32" tileheight="16"><objectgroup name="object">)" +
           objects + "</objectgroup></map>";
}

std::optional<RoomTemplate> read(const std::string& text) {
    return readRoomTemplate(*engine::readTileMap(text, "room.tmx"), "room.tmx");
}

TEST(RoomTemplate, NumbersItsTilesFromTheFarthestCorner) {
    const RoomTemplate room = *read(roomWith(""));
    const struct {
        Tile tile;
        int zorder;
    } cases[] = {{{7, 7}, 1}, {{6, 7}, 2}, {{7, 6}, 3}, {{0, 7}, 29}, {{7, 0}, 36}, {{0, 0}, 64}};
    for (const auto& [tile, zorder] : cases)
        EXPECT_EQ(room.tile[tile.x][tile.y].zorder, zorder) << tile.x << "," << tile.y;
}

TEST(RoomTemplate, TakesFurnitureAndPlaces) {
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
    const ErrorLines errors;
    EXPECT_FALSE(
        read(roomWith(R"(<object name="desk" type="block" x="112" y="0" width="32" height="16"/>)")));
    EXPECT_FALSE(read(R"(<map width="8" height="8" tilewidth="32" tileheight="16"/>)"));
    EXPECT_EQ(errors.size(), 2);
}

class HospitalRooms : public GameTest {
 protected:
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }
    HospitalRooms() { GameConfig::getInstance().Init(); }
};

TEST_F(HospitalRooms, PeopleReachTheirPlacesFromEveryDoor) {
    for (const auto& type : vexa_table_build::get_all_data()) {
        SCOPED_TRACE(type.id);
        const RoomTemplate* const room = GameConfig::getInstance().GetOfficeInfoByType(type.id);
        // The rescue machine is no room that one enters.
        ASSERT_EQ(room != nullptr, type.id != 303);
        if (!room) continue;
        EXPECT_EQ(room->OfficeSize, (Tile{type.building_x, type.building_y}));
        EXPECT_FALSE(room->member_pos.empty() && room->room_pos.empty());
        // Whoever treats a patient has a place beside each.
        EXPECT_TRUE(type.employ_worktype == 0 || room->member_pos.size() >= room->room_pos.size());
        if (type.id < 100) continue;  // the desks have no doors

        const auto [width, height] = room->OfficeSize;
        const Tile doors[] = {{type.l, height - 1}, {width - 1, type.b}, {type.r, 0}, {0, type.f}};
        for (const Tile door : doors) {
            for (const auto* places : {&room->member_pos, &room->room_pos}) {
                for (const auto& place : *places) {
                    const auto way = PathManager::getInstance().FindPath(door, place.idle, room->tile);
                    EXPECT_TRUE(way && !way->empty())
                        << place.idle.x << "," << place.idle.y << " from " << door.x << "," << door.y;
                }
            }
        }
    }
}

TEST_F(HospitalRooms, EveryDeviceOfTheShopHasItsPictureAndSize) {
    for (const auto& device : vexa_table_shop::get_all_data()) {
        const ObjectType* const object = GameConfig::Get_OBJECTS_TYPE(device.id);
        ASSERT_TRUE(object) << device.id;
        EXPECT_GT(object->size.x * object->size.y, 0) << device.id;
        EXPECT_EQ(device.time > 0, !object->damaged.empty()) << device.id;
    }
}

}  // namespace
