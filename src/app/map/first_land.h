#pragma once

#include "engine/geometry.h"

// On the map, the middle of the land that everybody starts with.
constexpr engine::Point first_land{1346, 658};
// The same from afar, with its fences and what stands before them.
constexpr engine::Point first_land_afar{1420, 606};
// Before its gate.
constexpr engine::Point first_gate{1018, 477};
// All of its floor.
constexpr engine::Rect first_hall{752, 288, 1264, 632};
