#pragma once

#include <optional>

#include "hospital/hospital.h"

// Keeps somebody in the middle of the screen for as long as it walks over the map. While it is in a room the
// camera rests there. Once a frame; false when it has gone, or when something else has been brought into view
// since: `asked` remembers that from one frame to the next, and is nothing at first.
bool followWithCamera(const hospital::Hospital& hospital, hospital::Id person, std::optional<int>& asked);

// Glides to somebody, or to the room that it is in; or to a tile, and to what stands so high above it.
void showOnMap(const hospital::Hospital& hospital, hospital::Id person);
void showOnMap(Tile tile, float height = 0);
// The same, unless both are in view, and behind no button.
void bringIntoSight(Tile tile, float height);
// The windows about somebody lie along the lower edge: whoever would be behind one comes into view.
void showAboveWindow(const hospital::Hospital& hospital, hospital::Id person);
