#pragma once

#include <functional>

namespace engine {

class Node;

// What a finger holds doesn't change under it: calls back before the next picture that no finger touches, if
// the node is on the stage by then.
void onceUntouched(Node& node, std::function<void()> change);
void changeUntouched();

}  // namespace engine
