#pragma once

#include "app/progress/tally.h"
#include "engine/node.h"

// Fills the words `progress` and the bar `share` of a row.
void showTally(engine::Node& row, const Tally& tally);
