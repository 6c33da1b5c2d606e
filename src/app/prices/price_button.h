#pragma once

#include <string>

#include "data/prices.h"

namespace engine {
class Button;
}

// Says on a `priced` button of the kit what it costs: in coins it is green, in gems blue, and white with a
// red number when the player has less. It can be tapped then too: `afford` (paying.h) tells how to get more.
// What costs nothing has only its words. What can wait is white as well.
void showPrice(engine::Button& button, const Price& price, bool urgent = true);
// In something else, such as what an event brings: by its picture.
void showPriceIn(engine::Button& button, const std::string& thing, const std::string& amount, bool enough);
