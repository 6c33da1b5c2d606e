#pragma once

#include "engine/node.h"
#include "hospital/hospital.h"

// A cyclone whirls over the hospital from one piece of litter to the next, and takes each along. It shows
// pictures of its own: the litter itself may be gone already. Where none is in view, the player is shown
// some.
void whirlOver(engine::Node& map, const hospital::Hospital& hospital);
