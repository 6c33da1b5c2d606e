#pragma once

#include <map>

#include "ui/windows/dialog_screen.h"

// Every window that is built, by its number, and the screen that fills it.
std::map<int, MakeScreen> allWindows();
