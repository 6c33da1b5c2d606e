#pragma once

#include <functional>
#include <vector>

#include "engine/node.h"

namespace engine {

struct Touch;

// What a finger holds doesn't change under it: calls back before the next picture that no finger touches, if
// the node is on the stage by then.
void onceUntouched(Node& node, std::function<void()> change);
void changeUntouched();

// Whether a finger may be about to tap: it has come down, and has neither moved nor rested there for long.
// Whoever brings news waits meanwhile.
bool isTapping();
// Whether nobody taps, nor has just tapped: many things hop before they open what was asked for. What opens
// by itself waits meanwhile.
bool isAtRest();
// The stage tells of each touch.
void followTaps(const Touch& touch);
// And the engine of each button that was pressed: Escape and Enter do what a tap does.
void followPresses();
// A new engine's clock begins anew.
void forgetTaps();

// Whether it lay under the last finger as that came down, in front or behind something else.
bool wasUnderFinger(const Node& node);
// The stage tells of all that did.
void rememberUnderFinger(std::vector<Handle<>> found);

}  // namespace engine
