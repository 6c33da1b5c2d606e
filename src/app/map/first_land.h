#pragma once

#include "engine/geometry.h"

// On the map, the middle of the land that everybody starts with.
constexpr engine::Point first_land{1346, 658};
// Before its gate.
constexpr engine::Point first_gate{1018, 477};
// All of its floor.
constexpr engine::Rect first_hall{752, 288, 1264, 632};
