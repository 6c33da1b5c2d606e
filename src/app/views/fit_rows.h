#pragma once

#include "engine/widgets/scroll.h"

// Makes a window as high as what its list holds, at least `lowest` of it; at most it stays as its layout has
// it, and the rest scrolls.
void fitRows(engine::Panel& window, engine::List& list, float lowest = 0);
