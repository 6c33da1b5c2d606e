/*
 * Hangs an extra child on a node that hears its touches and sorts them into taps and long presses.
 * A touch starts a timer; if that runs out first, begin() reports the press and end() later its
 * end, otherwise end() may report a tap. `holding_` is the running timer and `long_` remembers
 * that a press has been reported.
 */
#include "app/controls/long_press_control.h"

#include <utility>

#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "engine/widgets/panel.h"

using engine::Node;
using engine::Touch;

namespace {

// Lies over its parent, as large as that, and hears the same touches.
class Listener : public Node {
 public:
    Listener(std::function<void(LongPressControl::Press)> pressed, std::function<void()> tapped, double hold)
        : pressed_(std::move(pressed)), tapped_(std::move(tapped)), hold_(hold) {
        setTouchEnabled(true);
        setSwallowsTouches(false);
    }

    // The point goes through screen coordinates into the parent's, so the parent's own shape
    // decides.
    bool hit(engine::Point local) const override { return parent()->hit(parent()->toLocal(toScreen(local))); }

    bool touched(const Touch& touch) override {
        if (touch.began()) {
            moved_ = false;
            if (pressed_) holding_ = engine::scheduler().once(hold_, [this] { begin(); });
        } else if (touch.moved()) {
            // Once the press has begun, it doesn't matter where the finger goes.
            if (!touch.tap && holding_) moved_ = true, holding_.end();
        } else {
            end(touch);
        }
        return true;
    }

 protected:
    // The timer's function holds `this`, so it must not go off after the listener has left.
    void left() override { holding_.end(); }

 private:
    void begin() {
        holding_.end();
        // Set before the call, so that letting go is reported as the end of this press and not as
        // a tap.
        long_ = true;
        const auto pressed = pressed_;
        pressed(LongPressControl::Press::begin);
    }

    void end(const Touch& touch) {
        holding_.end();
        // Copies, because a callback may remove the node and this listener with it.
        const auto pressed = pressed_;
        const auto tapped = tapped_;
        // A press that has begun gets its end even if the touch is broken off; a tap needs a touch
        // that really ended.
        if (std::exchange(long_, false)) {
            pressed(LongPressControl::Press::ended);
        } else if (touch.ended() && !moved_ && tapped) {
            tapped();
        }
    }

    std::function<void(LongPressControl::Press)> pressed_;
    std::function<void()> tapped_;
    const double hold_;
    engine::Registration holding_;
    bool long_ = false, moved_ = false;
};

}  // namespace

bool LongPressControl::registerLongPressHandler(Node& node, std::function<void(Press)> pressed,
                                                std::function<void()> tapped, double hold) {
    for (const Node* child : node.children()) {
        if (dynamic_cast<const Listener*>(child)) return false;
    }
    auto& listener = node.add<Listener>(std::move(pressed), std::move(tapped), hold);
    // A free spot keeps the listener out of the panel's own arrangement of its children.
    if (auto* panel = dynamic_cast<engine::Panel*>(&node)) panel->setSpot(listener, {.free = true});
    return true;
}
