#pragma once

namespace engine {

class Node;

// A text has become longer or shorter: what stands beside it makes room before the next picture, unless its
// window has arranged itself by then.
void textResized(Node& text);
void arrangedBelow(const Node& panel);
void arrangeNeighbours();

}  // namespace engine
