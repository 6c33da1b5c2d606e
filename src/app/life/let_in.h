#pragma once

#include <map>

// Whether the player can let somebody in now: not while the hospital takes nobody, or the player is
// elsewhere. The player is told so.
bool canLetIn();
// Lets in a patient with these traits, if it can.
bool letIn(int model, const std::map<int, int>& traits);
