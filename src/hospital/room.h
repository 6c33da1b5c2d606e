// What people use: rooms, devices, and what lies about.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "data/devices.h"
#include "data/map/doorways.h"
#include "data/map/room_template.h"
#include "data/map/tile.h"
#include "data/rooms.h"
#include "hospital/person.h"

namespace hospital {

// Nobody is treated there: staff comes for its own sake.
constexpr bool isRestful(int room_type) {
    return room_type == rest_room || room_type == study_room;
}

struct Room {
    Id id;
    int type = 0;  // desk_room for every desk
    int level = 0;
    int profession = 0;  // who works here: 1 doctor, 2 nurse, 0 nobody
    Land land = Land::none;
    TileRect footprint;
    Side door = Side::none;
    // Where people enter, on the map; and the last tile inside and the first outside, counted from the room's
    // own (0, 0).
    Tile enter, inside, outside;
    RoomTemplate::Tiles tile;
    std::vector<RoomTemplate::Place> member_pos, room_pos;

    // In their order: those inside, and those who wait before the door.
    std::vector<Id> memberIds, patientIds;
    std::vector<Id> staff_in_line, patients_in_line;

    bool in_service = true;  // built, not upgraded, not in the player's hand
    bool remove = false;     // everybody has to leave
    // When an upgrade is done, and where it leads: a look ahead needs to know.
    Step upgraded_at = never;
    int upgraded_to = 0;
    // Shut for a while: by an infection, a rescue, or because whoever works here lies in a coffin.
    enum class Shut : std::uint8_t { no, infected, earthquake, rescue, coffin } shut = Shut::no;
    Step shut_until = never;
    // When a patient was last here, or on the way.
    Step needed_at = 0;
    // Whom the player wants here. If links are on, nobody else works here.
    Id linked;

    bool isAvailable() const { return in_service && !remove && shut == Shut::no; }
};

struct Device {
    Id id;
    int type = 0;
    DeviceKind kind = DeviceKind::none;
    TileRect footprint;
    bool placed = true, broken = false;
    int energy = 0;  // how much is in it
    Id user;         // who is on the way to it or uses it

    // A balance car: it awaits its rider, carries it, and drives back alone, the same way since then.
    enum class Trip : std::uint8_t { none, awaits, rides, returns } trip = Trip::none;
    TilePath back;
    Step since = 0;
};

struct Litter {
    Id id;
    int t = 0;  // 0 to 9
    Tile tile;
    Land land = Land::none;
    Id cleaner;             // who is on the way to it or sweeps it up
    bool reserved = false;  // for somebody who comes without a broom
    // Swept up, and not yet confirmed.
    std::optional<Step> reported;
};

struct Hazard {
    Id id;
    enum class Kind : std::uint8_t { fire, cloud } kind = Kind::fire;
    Tile tile;
    Step until = never;
};

}  // namespace hospital
