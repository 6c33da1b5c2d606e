#pragma once

#include <functional>

namespace engine {
class Button;
}

// Gems are spent with the second tap: the first one asks for it.
void onSecondTap(engine::Button& button, std::function<void()> action);
