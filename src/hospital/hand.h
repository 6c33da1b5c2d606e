// Staff in the player's hand: picked up here, set down there.
#pragma once

#include <optional>

#include "hospital/hospital.h"

namespace hospital {

// Where somebody would come to, or the text that refuses; 0 refuses without a word.
struct Destination {
    // In a study room one learns something: the player chooses what, and it stays in the hand meanwhile.
    enum class What { room, floor, study, refused } what = What::refused;
    Id room;
    int text = 0;
    // Refused only until those inside have been treated.
    bool soon = false;
};
Destination decideDrop(const Hospital& hospital, Id member, Tile tile);
// Whether somebody can be picked up as it is now.
bool canPickUp(const Hospital& hospital, Id member);
// Picks somebody up: it leaves its room and its work, and waits to be placed, here or on another tile. Whom
// the player forgets finds something to do after twenty seconds, or ten while the player is still guided.
bool startDrag(Hospital& hospital, Id member, std::optional<Tile> tile = {});
// The player hasn't forgotten it.
void holdOn(Hospital& hospital, Id member);
// Sets it down where decideDrop() allows it. It stays in the player's hand otherwise; where somebody is being
// treated, it waits before the door.
Destination arrangeMember(Hospital& hospital, Id member, Tile tile);
// Where somebody who waits to be placed is seen whole, as near as can be: on free floor, clear of furniture
// and of others, and with no wall before them. The tile itself where there is no floor at all.
Tile placeInSight(const Hospital& hospital, Id member, Tile near);
// The player has forgotten it, or it may go in now.
void leaveHand(Hospital& hospital, Person& member);

}  // namespace hospital
