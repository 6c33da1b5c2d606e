#pragma once

#include <functional>

#include "app/views/attention.h"

// Looks at everything that may keep the player busy. Ask Attention, which asks this.
Attention::Doing whatPlayerDoes();

// How a contest has ended. Buttons that were left open around a room would keep it waiting.
void tellResult(std::function<engine::Node*()> show, std::function<void()> seen = {});
