#include "engine/early_taps.h"

#include <map>
#include <utility>

#include "engine/action.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "engine/untouched.h"

namespace engine {

namespace {
constexpr double untilSeen = 0.5, untilNext = 0.25;
constexpr float beside = 30;
constexpr int overAll = 1000000;
// The action that runs for as long as it is too early.
constexpr int early = 7001;

// Lies over what was tapped, and takes no touch before that has gone or is covered: a window closes a little
// later than its button is tapped. What comes there then, such as the next row of a list, may soon be tapped;
// what was there before, behind the window or under a cover, is seen no earlier than a new window.
class Glass : public Node {
 public:
    Glass(const Handle<>& tapped, Point position) : tapped_(tapped) {
        setSize({2 * beside, 2 * beside});
        setPosition(position);
        setTouchEnabled(true);
    }

 private:
    void entered() override {
        everyFrame([this](double seconds) {
            age_ += seconds;
            look();
        });
        look();
    }
    void look() {
        isTransparent_ = true;
        const Node* const front = stage()->touchable(position());
        isTransparent_ = false;
        hasGone_ |= !front || !tapped_ || (front != tapped_.get() && !front->isBelow(*tapped_));
        if (hasGone_ && age_ >= untilNext && !(front && wasUnderFinger(*front))) remove();
    }
    // While the engine is paused, it would stay for good, and may lie over just what the player has to tap.
    bool hit(Point local) const override {
        return hasGone_ && !isTransparent_ && !engine().paused() && Node::hit(local);
    }

    // None of them sees another one.
    static inline bool isTransparent_ = false;
    const Handle<> tapped_;
    bool hasGone_ = false;
    double age_ = 0;
};

using Places = std::map<const Node*, Point>;

void look(Node& node, const Places& before, Places& now) {
    if (!node.visible()) return;
    if (node.touchEnabled()) {
        const Point middle = node.toScreen({node.size().width / 2, node.size().height / 2});
        const auto was = before.find(&node);
        const bool stays = was != before.end() && distance(was->second, middle) < beside;
        now.emplace(&node, stays ? was->second : middle);
        if (!stays) ignoreEarlyTaps(node);
    }
    for (Node* const child : node.children()) look(*child, before, now);
}
}  // namespace

void ignoreEarlyTaps(Node& appeared) {
    appeared.run(wait(untilSeen), early);
}

void ignoreEarlyTapsBelow(Node& board) {
    board.everyFrame([&board, places = Places()](double) mutable {
        Places now;
        look(board, places, now);
        places = std::move(now);
    });
}

void ignoreSecondTap(const Handle<>& tapped, Point position) {
    auto& glass = stage().scene().add<Glass>(tapped, position);
    glass.setZ(overAll);
    glass.run(wait(untilSeen), early);
    glass.run(sequence(wait(untilSeen), removeNode()));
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
