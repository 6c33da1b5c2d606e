#pragma once

namespace engine {

class Node;

// A text has become longer or shorter, or a panel that arranged itself: what stands around it makes room
// before the next picture, unless its window has arranged itself by then.
void resized(Node& node);
void arrangedBelow(const Node& panel);
void arrangeNeighbours();

}  // namespace engine
