#pragma once

#include <span>

#include "ui/windows/window_row.h"

// Every window of the game, a row for each.
std::span<const WindowRow> allWindows();
