#pragma once

#include "engine/widgets/panel.h"

// What the members of the union have done in the race, in a box over the window: UnionMatch has counted it.
void showUnionStatistics(engine::Panel& window);
