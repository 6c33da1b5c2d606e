// The cleaner who flies: to fires and clouds, and to patients who got into something.
#pragma once

#include <optional>

#include "hospital/hospital.h"

namespace hospital {

// How high over the ground, in points of the map.
inline constexpr int flying_height = 74;

// The nearest of all that it can see to; nothing when the hospital is well.
std::optional<Flight> findSpecialTarget(const Hospital& hospital, Tile from);
bool flies(const Hospital& hospital, const Person& cleaner);
// Takes off, if there is anything to fly to.
bool autoCleanSpecial(Hospital& hospital, Person& cleaner);
// It is up, over its target, done with it, or down again.
void flyOn(Hospital& hospital, Person& cleaner);
// Once a second: who sweeps the floor leaves that to others when it is needed elsewhere.
void callFlyers(Hospital& hospital);

}  // namespace hospital
