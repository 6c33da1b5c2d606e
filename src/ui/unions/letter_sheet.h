#pragma once

#include <string>

#include "engine/widgets/panel.h"

// A sheet over the window on which the player writes to somebody.
void writeLetter(engine::Panel& window, const std::string& player, const std::string& name);
