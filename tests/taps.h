#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "engine/finger.h"
#include "engine/node.h"
#include "engine/random.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"

// Who plays a test taps with a finger: the game goes on while it is down.
class Taps {
 public:
    virtual ~Taps() = default;

 protected:
    virtual void play(double seconds) = 0;

    void tap(engine::Point place) {
        finger_.tap(place);
        lift();
    }
    // The middle of something on the screen.
    void tap(const engine::Node& node) { tap(fingerOn(node)); }

    // A button, wherever in its list it is, as soon as a finger reaches it. Now and then something takes the
    // first try away, such as a call, or a thumb lands beside the finger: that is still one tap.
    void press(engine::Button& button) {
        using enum engine::Touch::Phase;
        const engine::Handle<engine::Button> pressed = button;
        for (engine::Node *child = &button, *above = child->parent(); above;
             child = above, above = above->parent()) {
            if (auto* const list = dynamic_cast<engine::ScrollArea*>(above->parent());
                list && above == &list->content())
                list->reveal(*child);
        }
        const auto is_ready = [&pressed] {
            return isReached(*pressed) && !engine::stage().isTooEarly(fingerOn(*pressed));
        };
        const auto await = [&] {
            for (int tries = 0; tries < 30 && pressed && !is_ready(); ++tries) play(0.1);
        };
        await();
        ASSERT_TRUE(pressed) << "it has gone";
        const engine::Point place = fingerOn(*pressed), beside = place + engine::Point{3, -3};
        EXPECT_TRUE(isReached(*pressed))
            << wayTo(pressed.get()) << " lies below " << wayTo(engine::stage().touchable(place));
        if (chance_.happens(20)) {
            engine::stage().touch(0, began, place);
            play(0.1);
            engine::stage().touch(0, cancelled, place);
            // What its list has just brought into sight takes no tap for a moment.
            await();
        }
        finger_.tap(place);
        const bool with_thumb = chance_.happens(20);
        if (with_thumb) engine::stage().touch(1, began, beside);
        lift();
        if (with_thumb) engine::stage().touch(1, ended, beside);
    }

    static bool isReached(const engine::Node& node) {
        const engine::Size screen = engine::stage().size();
        const engine::Point place = fingerOn(node);
        // It may still slide in.
        if (!engine::Rect{0, 0, screen.width, screen.height}.contains(place)) return false;
        const engine::Node* const front = engine::stage().touchable(place);
        return front && (front == &node || front->isBelow(node));
    }
    static engine::Point fingerOn(const engine::Node& node) {
        return node.toScreen({node.size().width / 2, node.size().height / 2});
    }

 private:
    void lift() {
        while (finger_.isDown()) {
            const double step = std::min(finger_.left(), 0.1);
            play(step);
            finger_.advance(step);
        }
    }
    static std::string wayTo(const engine::Node* node) {
        return node ? wayTo(node->parent()) + "/" + std::string(node->name()) : "";
    }

    engine::Finger finger_;
    engine::Random chance_{1};
};
