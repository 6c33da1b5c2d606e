// A stay in a room, from the way in to the way out. Between these steps everybody walks, or waits until its
// time is up: what_next.h tells who takes which step then.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// --- In.

// Before the door of its target: it goes in, or lines up.
void arrivedAtRoom(Hospital& hospital, Person& person);
// The same for somebody who is already in line, and whose turn it is.
void dispatchToRoom(Hospital& hospital, Person& person, Room& room);
// In the door: it gets a place, and goes there.
void arriveAtDoor(Hospital& hospital, Person& person);
// On its place: what it came for begins.
void arriveAtTarget(Hospital& hospital, Person& person);
// Straight inside, when the player puts a member of staff there or the hospital is loaded. Where no place is
// free, one of the others has to go.
bool placeInRoom(Hospital& hospital, Id member, Id room);

// --- Out.

enum class Leaves {
    on_foot,   // by the door. Staff leaves nobody behind who waits for it or is treated
    alone,     // the same, but its patients stay where they are
    relieved,  // the same, and so does the line: somebody else takes over
    at_once,   // whoever takes it away puts it somewhere else
};
// Out of its room or the line before it, whatever it is doing there.
void removeFromRoom(Hospital& hospital, Person& person, Leaves how = Leaves::on_foot);
// To the door, from wherever it is inside; a desk it leaves at once.
void findPathOutRoom(Hospital& hospital, Person& person, Room& room);
// In the clothes of the witch doctor's room, or on the way out in its own again.
void comeOutOfCabin(Hospital& hospital, Person& member);
// Before the door again.
void moveOutRoom(Hospital& hospital, Person& person);
// Free again, it does what it had in mind for the time after the room, if there was anything.
void doCallback(Hospital& hospital, Person& person);

// --- What others ask.

// Whether somebody waits before the door of its room until the builders have gone.
bool awaitsItsRoom(const Hospital& hospital, const Person& person);

// It is about nothing any more.
void letGo(Person& person);
// Who works there and has patients inside at a wink, if anybody does.
const Staff* whoCallsIn(const Hospital& hospital, const Room& room);

}  // namespace hospital
