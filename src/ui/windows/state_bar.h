#pragma once

#include "engine/widgets/panel.h"

// Fills a `state` of the kit: how somebody is, as "72/100" on a bar that is green, orange below 60 % and red
// below 30 %.
void showState(engine::Panel& bar, int value, int most = 100);
