// What those may do here who don't belong to the hospital: somebody who inspects it, or steals in it. What
// lies about is taken with the functions of litter.h.
#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

#include "data/map/tiles.h"
#include "hospital/hospital.h"

namespace hospital {

// --- Where they appear.

// On free floor beside the first who waits before a room, rather where no other room hides it, or at the
// gate.
Tile besideTheLines(const Hospital& hospital);
// Where somebody was last, if one can still stand there; else where ambulances arrive.
Tile backAgain(Hospital& hospital, std::optional<Tile> last);

// --- Getting about. Ways don't hold the tile that they start from.

// A long stroll, up to eight tiles in one direction. Nothing when there is nowhere to go.
std::optional<TilePath> strollFar(Hospital& hospital, Tile from);
// Which of these tiles is reached soonest, if any is within so many steps.
std::optional<Tiles::Nearest> nearestOf(Hospital& hospital, Tile from, std::span<const Tile> wanted,
                                        std::size_t most_steps);

// --- Patients.

// Who stands or strolls about outside the rooms, and waits for nothing.
std::vector<Id> idlePatients(const Hospital& hospital);
// Somebody stands still until it is released, and then goes on. False when that can't be, or when it is held
// already.
bool hold(Hospital& hospital, Id person, Hold why);
void release(Hospital& hospital, Id person, Hold why);
// What was in a patient's pockets is gone, and so is its good mood.
void rob(Hospital& hospital, Id patient);

}  // namespace hospital
