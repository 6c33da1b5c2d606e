#pragma once

#include "engine/geometry.h"

// On the map, the middle of the land that everybody starts with.
constexpr engine::Point first_land{1346, 658};
