#pragma once

#include "engine/widgets/panel.h"

// The ten guests of a summer run in a row: who went home cured, who didn't, and who is still to come.
void showGuests(engine::Panel& row, int cured, int lost, float scale = 1);
