/*
 * Swells a node while a finger on its part may still become a tap, and sets its scale back before
 * the tap is answered.
 */
#include "engine/widgets/tap.h"

#include <memory>
#include <optional>
#include <utility>

#include "engine/engine.h"

namespace engine {

void onTap(Node& node, std::function<void()> tapped) {
    onTap(node, node, std::move(tapped));
}

void onTap(Node& part, Node& whole, std::function<void()> tapped) {
    constexpr float held = 1.06f;
    // How large it is when no finger is on it.
    const auto rests = std::make_shared<std::optional<float>>();
    part.onTouch([&part, &whole, tapped = std::move(tapped), rests](const Touch& touch) {
        const bool means_it = touch.tap || (part.swallowsTouches() && part.hit(part.toLocal(touch.position)));
        if (touch.began()) engine().touched();
        if (means_it && (touch.began() || touch.moved())) {
            // Read only when the swelling begins, or each move would multiply it again: 0.5
            // becomes 0.53 and stays so until it is set back.
            if (!*rests) *rests = whole.scaleX();
            whole.setScale(held * **rests);
        } else if (*rests) {
            whole.setScale(*std::exchange(*rests, {}));
        }
        if (!touch.ended() || !means_it) return true;
        engine().pressed();
        tapped();
        return true;
    });
}

}  // namespace engine
