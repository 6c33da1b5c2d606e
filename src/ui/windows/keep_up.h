#pragma once

#include <functional>

namespace engine {
class Node;
}

// What nearly every window shows, or reckons with, changes while it is open: the level, who works here, the
// day and what is better on it. Then `show` is called: the window says what it would say if it opened anew,
// and what the player has begun in it stays.
//
//     keepUp(window, [this] { showAll(); });
void keepUp(engine::Node& window, std::function<void()> show);
