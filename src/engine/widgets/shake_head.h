#pragma once

#include "engine/signal.h"

namespace engine {

class Button;
class Node;

// It says no.
void shakeHead(Node& node);

// It sinks and comes back, and does nothing: whoever tapped it can't have meant it yet.
void knockOn(Button& button);
// That is heard.
Signal<>& knocked();

}  // namespace engine
