/*
 * Checks the loaded tables against each other: each room type against its template, and each
 * device against its object type. For the rooms with doors, a path search over the template's own
 * tiles shows that staff and patients can get from a door on any side to their places.
 */
#include "app/config/game_config.h"
#include "data/care_rules.h"
#include "data/devices.h"
#include "data/map/astar_ex.h"
#include "data/rooms.h"
#include "game.h"

namespace {

class HospitalRooms : public GameTest {
 protected:
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }
    HospitalRooms() { GameConfig::getInstance().begin(); }
};

TEST_F(HospitalRooms, PeopleReachTheirPlacesFromEveryDoor) {
    AStarEx search;
    for (const auto& type : RoomTypeRow::all()) {
        SCOPED_TRACE(type.id);
        // Holds both ways: 303 must have no template and every other type must have one. After
        // this, a null room can only be 303, which is skipped.
        const RoomTemplate* const room = GameConfig::getInstance().getRoomTemplate(type.id);
        // The rescue machine is no room that one enters.
        ASSERT_EQ(room != nullptr, type.id != 303);
        if (!room) continue;
        EXPECT_EQ(room->OfficeSize, (Tile{type.building_x, type.building_y}));
        EXPECT_FALSE(room->member_pos.empty() && room->room_pos.empty());
        EXPECT_EQ(patientPlaces(type.id), isReception(type.id) ? 1 : static_cast<int>(room->room_pos.size()));
        // Whoever treats a patient has a place beside each.
        EXPECT_TRUE(type.employs == 0 || room->member_pos.size() >= room->room_pos.size());
        if (type.id < 100) continue;  // the desks have no doors

        const auto [width, height] = room->OfficeSize;
        // One door tile on each edge of the room: the type gives the position along the edge, and
        // the other coordinate is 0 or the last tile. A room 10 tiles high has its first door at y
        // 9.
        const Tile doors[] = {{type.l, height - 1}, {width - 1, type.b}, {type.r, 0}, {0, type.f}};
        for (const Tile door : doors) {
            for (const auto* places : {&room->member_pos, &room->room_pos}) {
                for (const auto& place : *places) {
                    // An empty way fails like a missing one, so a place must not lie on the door
                    // tile itself.
                    const auto way = search.findPath(door, place.idle, room->tile);
                    EXPECT_TRUE(way && !way->empty())
                        << place.idle.x << "," << place.idle.y << " from " << door.x << "," << door.y;
                }
            }
        }
    }
}

TEST_F(HospitalRooms, EveryDeviceOfTheShopHasItsPictureAndSize) {
    for (const auto& device : DeviceRow::all()) {
        const ObjectType* const object = ObjectType::get(device.id);
        ASSERT_TRUE(object) << device.id;
        EXPECT_GT(object->size.x * object->size.y, 0) << device.id;
        // Equality checks both directions: a device with a time needs a damaged picture, and one
        // without a time must have none.
        EXPECT_EQ(device.time > 0, !object->damaged.empty()) << device.id;
    }
}

}  // namespace
