#pragma once

#include <vector>

#include "app/contests/busy.h"

// Whether any of these goes on: the first that does is told to the player.
bool isBusy(const std::vector<Busy>& with);
