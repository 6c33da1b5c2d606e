#pragma once

namespace engine {

class Node;

// It says no.
void shakeHead(Node& node);

}  // namespace engine
