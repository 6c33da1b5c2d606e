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

// Lies over what was tapped, and takes no touch before that has gone or is covered: a window closes a little
// later than its button is tapped.
class Glass : public Node {
 public:
    Glass(const Handle<>& tapped, Point position) : tapped_(tapped) {
        setSize({2 * beside, 2 * beside});
        setPosition(position);
        setTouchEnabled(true);
    }

 private:
    void entered() override {
        everyFrame([this](double) { look(); });
        look();
    }
    void look() {
        if (hasGone_) return;
        const Node* const front = stage()->touchable(position());
        hasGone_ = !front || !tapped_ || (front != tapped_.get() && !front->isBelow(*tapped_));
    }
    // While the engine is paused, it would stay for good, and may lie over just what the player has to tap.
    bool hit(Point local) const override { return hasGone_ && !engine().paused() && Node::hit(local); }

    const Handle<> tapped_;
    bool hasGone_ = false;
};
}  // namespace

void ignoreEarlyTaps(Node& appeared) {
    appeared.run(wait(untilSeen), early);
}

void ignoreSecondTap(const Handle<>& tapped, Point position) {
    auto& glass = stage().scene().add<Glass>(tapped, position);
    glass.setZ(overAll);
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
