// Coming to a room, taking a place in it, and leaving it again.
#pragma once

#include <optional>

#include "hospital/hospital.h"

namespace hospital {

// --- Rooms, as their owner knows them.

struct RoomPlan {
    int type = 0, level = 0;
    TileRect footprint;
    Side door = Side::none;
    Land land = Land::none;
    const RoomTemplate* inside = nullptr;
};
// A room works from now on. Whoever stands on its ground finds another place.
Id placeRoom(Hospital& hospital, const RoomPlan& plan);
// Sends everybody out: the room is to be moved, upgraded or pulled down. RoomEmpty tells when the last one is
// out, or at once when nobody is there.
void removeRoom(Hospital& hospital, Id room);
// It has gone from the map.
void loseRoom(Hospital& hospital, Id room);
// The door is elsewhere now; or the room stood still for a while and works again.
void reopenRoom(Hospital& hospital, Id room, const RoomPlan& plan);
// Nobody comes in for so many seconds. What is going on inside may end.
void shutRoom(Hospital& hospital, Id room, Room::Shut why, int seconds);
// Whether it is time or the player's gems that opens it.
void openRoom(Hospital& hospital, Id room);

// --- Staff that the player puts somewhere.

// Where somebody would come to, or the text that refuses; 0 refuses without a word.
struct Destination {
    enum class What { room, floor, refused } what = What::refused;
    Id room;
    int text = 0;
};
Destination decideDrop(const Hospital& hospital, Id member, Tile tile);
// Picks somebody up: it leaves its room and its work, and waits to be placed, here or on another tile. Whom
// the player forgets finds something to do after ten seconds.
bool startDrag(Hospital& hospital, Id member, std::optional<Tile> tile = {});
// The player hasn't forgotten it.
void holdOn(Hospital& hospital, Id member);
// Sets it down where decideDrop() allows it. It stays in the player's hand otherwise.
Destination ArrangeMember(Hospital& hospital, Id member, Tile tile);
// The same into a room that is known, as when the hospital is loaded.
bool placeInRoom(Hospital& hospital, Id member, Id room);

// --- What the other rules call.

void arrivedAtRoom(Hospital& hospital, Person& person);
// A patient is admitted, or joins the line.
void dispatchPatientToRoom(Hospital& hospital, Person& patient, Room& room);
void dispatchMemberToRoom(Hospital& hospital, Person& member, Room& room);
void dispatchMemberToRoomRest(Hospital& hospital, Person& member, Room& room);

void arrideToEnterPos(Hospital& hospital, Person& person);
void arrideTargePos(Hospital& hospital, Person& person);

// Out of a room or its line. Whoever is inside walks out, unless it is to stay where it is.
void removePatientFromRoom(Hospital& hospital, Person& patient, bool walks_out = true);
void removeMemberFromRoom(Hospital& hospital, Person& member, bool walks_out = true,
                          bool cancels_work = true);
// To the door, from wherever it is inside; a desk it leaves at once.
void findPathOutRoom(Hospital& hospital, Person& person, Room& room);
void moveOutRoom(Hospital& hospital, Person& person);
// What somebody had in mind for the time after a room.
void doCallback(Hospital& hospital, Person& person);

// What rooms of some types have in common.
constexpr bool isRestful(int room_type) {
    return room_type == 300 || room_type == 304;
}
constexpr bool isToilet(int room_type) {
    return room_type == 302;
}

}  // namespace hospital
