#pragma once

#include <functional>

namespace engine {
class Node;
}

// What a box asks may soon no longer be so: a course is over, a festival ends. It stays open for as long as
// `holds` is so. Then it goes by itself, and the player reads that something has changed.
//
//     openWhile(ConfirmBox::show(window_, question), [id] { return learns(id); });
void openWhile(engine::Node& box, std::function<bool()> holds);
