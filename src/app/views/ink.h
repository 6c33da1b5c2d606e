#pragma once

#include "engine/geometry.h"

// The colours in which windows write, as the styles of the kit have them.
namespace ink {
constexpr engine::Color plain{67, 64, 94, 255}, caption{92, 88, 126, 255};
// What is won, what is missing, and a price that the player can't pay.
constexpr engine::Color gain{27, 116, 52, 255}, lack{163, 58, 63, 255}, too_dear{200, 64, 76, 255};
}  // namespace ink
