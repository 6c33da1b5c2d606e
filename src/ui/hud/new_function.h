#pragma once

#include <functional>
#include <string>

#include "engine/node.h"

// Presents a button that the player hasn't had before: fireworks in the middle of the screen, then its
// picture flies to where the button will be, and takes no touch on the way. `landed` comes when it is there.
engine::Node& presentNewFunction(engine::Node& layer, const std::string& picture, engine::Point target,
                                 std::function<void()> landed);

// The sparkle on a button that nobody has tapped yet; it has at most one.
engine::Node& addSparkle(engine::Node& button);
void removeSparkle(engine::Node& button);
