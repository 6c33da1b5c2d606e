#pragma once

#include "engine/widgets/panel.h"

// What the premium pass brings and costs, in a box over the window of the season pass.
void offerPremium(engine::Panel& window);
