#pragma once

#include <functional>
#include <string>

#include "engine/node.h"

// Presents a button that the player hasn't had before: fireworks in the middle of the dark screen, then its
// picture flies to where the button will be. `landed` comes when it is there.
void presentNewFunction(engine::Node& layer, const std::string& picture, engine::Point target,
                        std::function<void()> landed);
// What lies over the layer until then, or null.
engine::Node* presentation(const engine::Node& layer);

// The sparkle on a button that nobody has tapped yet; it has at most one.
engine::Node& addSparkle(engine::Node& button);
void removeSparkle(engine::Node& button);
