#pragma once

#include <functional>

// Covers the screen until the server has answered all that was sent so far, and then does this. Unlike
// sendOnce, it lets others ask meanwhile: for what the player wants to see, or has only reported.
void coverUntilAnswered(std::function<void()> then = nullptr);
