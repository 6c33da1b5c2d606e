/*
 * Holds changes to nodes back until changeUntouched is called, and keeps track of taps and of what
 * lay under the finger. followTaps and followPresses set the times from which isTapping and
 * isAtRest answer.
 */
#include "engine/untouched.h"

#include <algorithm>
#include <utility>

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/stage.h"

namespace engine {

namespace {

constexpr double longestTap = 3, longestHop = 0.5;

std::vector<std::pair<Handle<>, std::function<void()>>> changes;
std::vector<Handle<>> underFinger, behind;
// By the engine's clock.
double tapsUntil = 0, tappedAt = -longestHop;

}  // namespace

void onceUntouched(Node& node, std::function<void()> change) {
    changes.emplace_back(node, std::move(change));
}

void changeUntouched() {
    // The list is emptied before the first change runs, so one that is added meanwhile waits for
    // the next call.
    for (const auto& [node, change] : std::exchange(changes, {})) {
        // A change whose node is gone or off the stage is dropped for good.
        if (node && node->stage()) change();
    }
}

bool isTapping() {
    return clock().now() < tapsUntil;
}

// Nor does anybody drag.
bool isAtRest() {
    return !stage().isTouched() && clock().now() - tappedAt >= longestHop;
}

// A finger down at 10 seconds counts as tapping until 13, unless it is lifted, cancelled or strays
// too far before then.
void followTaps(const Touch& touch) {
    if (touch.ended()) tappedAt = clock().now();
    if (touch.began())
        tapsUntil = clock().now() + longestTap;
    else if (!touch.moved() || !touch.tap)
        tapsUntil = 0;
}

void followPresses() {
    tappedAt = clock().now();
}

void forgetTaps() {
    tapsUntil = 0;
    // Far enough back that even at time 0 the last tap is half a second ago.
    tappedAt = -longestHop;
}

bool wasUnderFinger(const Node& node) {
    return std::ranges::any_of(underFinger, [&](const auto& found) { return found.get() == &node; }) ||
           std::ranges::any_of(behind, [&](const auto& found) { return found && node.isBelow(*found); });
}

// What was in front stands in a list, whose rows move up: that isn't behind it.
void rememberUnderFinger(std::vector<Handle<>> found) {
    underFinger = std::move(found);
    behind = underFinger;
    if (behind.empty()) return;
    const Node& front = *behind.front();
    std::erase_if(behind, [&](const auto& one) { return one.get() == &front || front.isBelow(*one); });
}

}  // namespace engine
