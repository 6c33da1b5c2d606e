// Who goes where: looked over every two seconds, and served one by one.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// Fills the lists of those who need a way.
void plan(Hospital& hospital);
// Serves one entry of each.
void serve(Hospital& hospital);

// The best room for a patient's need, or a rest room for staff. False when there is none.
bool findBestPath(Hospital& hospital, Person& person);
// Whoever took a leap on its way to a room is there.
void endLeap(Hospital& hospital, Person& person);
// Sets out for the nearest of these rooms; false when there are none.
bool sendToNearest(Hospital& hospital, Person& person, const std::vector<Id>& rooms);
// The player sends a member of staff to rest, out of its room first. Where there is no rest room, it stays.
enum class Rest { goes, not_now, has_no_room };
Rest sendToRest(Hospital& hospital, Id member);
void goToWork(Hospital& hospital, Person& member, const Room& room);
// The nearest member of staff for a room without one.
void findCloseMemberForSupport(Hospital& hospital, Room& room);

// The rooms that a patient may head for now: of those with the shortest line, all.
std::vector<Id> getRoomsForPatient(const Hospital& hospital, Id patient);

}  // namespace hospital
