// How likely a cure is, before anybody comes: by the rooms on the way and by whoever mostly works there. The
// game tells it where the player decides, and where a cure has failed.
#pragma once

#include <optional>

#include "hospital/experience.h"

namespace hospital {

// From 0 to 1, for patients with this disease; nothing while nobody treats them in one of the rooms on their
// way. With a `room`, for those who come to that one, at so many levels more than it has.
std::optional<double> cureChance(const Hospital& hospital, const Regulars& regulars, int disease,
                                 Id room = {}, int more_levels = 0);
// Of all who come to this room.
std::optional<double> cureChanceIn(const Hospital& hospital, const Regulars& regulars, Id room,
                                   int more_levels = 0);

}  // namespace hospital
