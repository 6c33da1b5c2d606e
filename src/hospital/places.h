// Coming to a room, taking a place in it, and leaving it again.
#pragma once

#include <optional>

#include "hospital/rooms.h"

namespace hospital {

// --- Staff that the player puts somewhere.

// Where somebody would come to, or the text that refuses; 0 refuses without a word.
struct Destination {
    // In a study room one learns something: the player chooses what, and it stays in the hand meanwhile.
    enum class What { room, floor, study, refused } what = What::refused;
    Id room;
    int text = 0;
};
Destination decideDrop(const Hospital& hospital, Id member, Tile tile);
// Picks somebody up: it leaves its room and its work, and waits to be placed, here or on another tile. Whom
// the player forgets finds something to do after twenty seconds, or ten while the player is still guided.
bool startDrag(Hospital& hospital, Id member, std::optional<Tile> tile = {});
// The player hasn't forgotten it.
void holdOn(Hospital& hospital, Id member);
// Sets it down where decideDrop() allows it. It stays in the player's hand otherwise.
Destination ArrangeMember(Hospital& hospital, Id member, Tile tile);
// The same into a room that is known, as when the hospital is loaded.
bool placeInRoom(Hospital& hospital, Id member, Id room);

// --- What the other rules call.

// Who works there and has patients inside at a wink, if anybody does.
const Staff* whoCallsIn(const Hospital& hospital, const Room& room);
// It is about nothing any more.
void letGo(Person& person);
void arrivedAtRoom(Hospital& hospital, Person& person);
// A patient is admitted, or joins the line.
void dispatchPatientToRoom(Hospital& hospital, Person& patient, Room& room);
void dispatchMemberToRoomRest(Hospital& hospital, Person& member, Room& room);

void arrideToEnterPos(Hospital& hospital, Person& person);
void arrideTargePos(Hospital& hospital, Person& person);

// Out of a room or its line. Whoever is inside walks out, unless it is to stay where it is.
void removePatientFromRoom(Hospital& hospital, Person& patient, bool walks_out = true);
void removeMemberFromRoom(Hospital& hospital, Person& member, bool walks_out = true,
                          bool cancels_work = true);
// To the door, from wherever it is inside; a desk it leaves at once.
void findPathOutRoom(Hospital& hospital, Person& person, Room& room);
// In the clothes of the witch doctor's room, or in its own again.
void comeOutOfCabin(Hospital& hospital, Person& member);
void moveOutRoom(Hospital& hospital, Person& person);
// What somebody had in mind for the time after a room.
void doCallback(Hospital& hospital, Person& person);

}  // namespace hospital
