#pragma once

#include "engine/node.h"

// The lower left corner of a place for these words, as near as can be to the upper right corner of the
// hospital, where they lie over nothing that one reads or taps: no button, no clock of a building site, no
// sign over a room, and no building that leads somewhere. Where there is none, they hide as little as can be.
engine::Point quietPlace(const engine::Node& words);
