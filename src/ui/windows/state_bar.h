#pragma once

#include "app/tally.h"
#include "engine/widgets/panel.h"

// Fills a `state` of the kit: how somebody is, as "72/100" on a bar that is green, orange below 60 % and red
// below 30 %.
void showState(engine::Panel& bar, int value, int most = 100);

// Fills a `progress` of the kit: how far something is, on a gold bar that is green once it is full.
void showProgress(engine::Panel& bar, const Tally& tally);
