// The rooms of the hospital, as their owner knows them: they come, shut, move and go.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

struct RoomPlan {
    int type = 0, level = 0;
    TileRect footprint;
    Side door = Side::none;
    Land land = Land::none;
    const RoomTemplate* inside = nullptr;
};
// A room works from now on.
Id placeRoom(Hospital& hospital, const RoomPlan& plan);
// One more of its type, for a look ahead: it stands where another one stands, and nobody minds. The first of
// a type is like any other with the same staff.
void buildAnother(Hospital& hospital, int type);
// Sends everybody out: the room is to be upgraded. RoomEmpty tells when the last one is out, or at once when
// nobody is there.
void removeRoom(Hospital& hospital, Id room);
// The same for a room that the player takes up: nobody waits until they have walked to the door, they are
// before it at once.
void emptyRoom(Hospital& hospital, Id room);
// It has gone from the map.
void loseRoom(Hospital& hospital, Id room);
// The door is elsewhere now; or the room stood still for a while and works again.
void reopenRoom(Hospital& hospital, Id room, const RoomPlan& plan);
// It stands elsewhere now, with everybody in it. Whoever waits before it or is on the way there comes along.
void moveRoom(Hospital& hospital, Id room, const RoomPlan& plan);
// Nobody comes in for so many seconds. What is going on inside may end, except in an earthquake. A rescue
// machine has somebody.
void shutRoom(Hospital& hospital, Id room, Room::Shut why, int seconds, int patient_model = 0);
// Whether it is time or the player's gems that opens it.
void openRoom(Hospital& hospital, Id room);

// The last one is out of a room that everybody had to leave.
void tellWhenEmpty(Hospital& hospital, Room& room);

}  // namespace hospital
