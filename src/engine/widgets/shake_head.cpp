/*
 * Turns a node to and fro, or presses a button and cancels that press a moment later; neither
 * begins again on one that is still at it.
 */
#include "engine/widgets/shake_head.h"

#include <algorithm>

#include "engine/action.h"
#include "engine/node.h"
#include "engine/touch.h"
#include "engine/widgets/button.h"

namespace engine {

void shakeHead(Node& node) {
    constexpr int shaking = 90;
    // The ends of a wide one move as far as those of a small one.
    constexpr float widest = 5, way = 500;
    if (node.running(shaking)) return;
    // A width of 50 gives 5, one of 1000 gives 0.5; a width of 0 counts as 1.
    const float angle = std::min(widest, way / std::max(node.size().width, 1.f));
    // The four turns add up to nothing (1 - 2 + 1.6 - 0.6 = 0), so the node ends as it stood.
    node.run(sequence(rotateBy(0.04, angle), rotateBy(0.07, -2 * angle), rotateBy(0.07, 1.6f * angle),
                      rotateBy(0.05, -0.6f * angle)),
             shaking);
}

void knockOn(Button& button) {
    constexpr int knocking = 91;
    constexpr double sinks = 0.12;
    // Told before the check, so a disabled button is heard as well.
    knocked()();
    if (!button.enabled() || button.running(knocking)) return;
    Touch touch;
    touch.phase = Touch::Phase::began;
    touch.position = button.toScreen({button.size().width / 2, button.size().height / 2});
    button.touched(touch);
    touch.phase = Touch::Phase::cancelled;
    button.run(sequence(wait(sinks), call([&button, touch] { button.touched(touch); })), knocking);
}

Signal<>& knocked() {
    static Signal<> signal;
    return signal;
}

}  // namespace engine
