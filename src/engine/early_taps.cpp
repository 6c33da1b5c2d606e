#include "engine/early_taps.h"

#include "engine/action.h"
#include "engine/engine.h"
#include "engine/stage.h"

namespace engine {

namespace {
constexpr double untilSeen = 0.5, untilSecondTap = 0.25;
constexpr float beside = 30;
constexpr int overAll = 1000000;
// The action that runs for as long as it is too early.
constexpr int early = 7001;

// While the engine is paused, it would stay for good, and may lie over just what the player has to tap.
class Glass : public Node {
    bool hit(Point local) const override { return !engine().paused() && Node::hit(local); }
};
}  // namespace

void ignoreEarlyTaps(Node& appeared) {
    appeared.run(wait(untilSeen), early);
}

void ignoreSecondTap(const Handle<>& tapped, Point position) {
    const Node* const front = tapped && tapped->stage() ? stage().touchable(position) : nullptr;
    if (front && (front == tapped.get() || front->isBelow(*tapped) || isTooEarly(*front))) return;
    auto& glass = stage().scene().add<Glass>();
    glass.setSize({2 * beside, 2 * beside});
    glass.setPosition(position);
    glass.setZ(overAll);
    glass.setTouchEnabled(true);
    glass.run(wait(untilSecondTap), early);
    glass.run(sequence(wait(untilSecondTap), removeNode()));
}

bool isTooEarly(Point position) {
    const Node* const front = stage().touchable(position);
    return front && isTooEarly(*front);
}

// While the engine is paused, no time passes.
bool isTooEarly(const Node& node) {
    if (engine().paused()) return false;
    return node.running(early) || (node.parent() && isTooEarly(*node.parent()));
}

}  // namespace engine
