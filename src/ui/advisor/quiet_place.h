#pragma once

#include "engine/geometry.h"

// The lower left corner of a place for words of this size, as near as can be to the upper right corner of the
// hospital, where they lie over nothing that one reads or taps: no button, no clock of a building site, no
// sign over a room.
engine::Point quietPlace(engine::Size words);
