#pragma once

#include <functional>

// Two doors close over the screen, something changes behind them, and they open again.
void changeBehindDoors(std::function<void()> change);
