/*
 * Builds speech bubbles, points them at a place and keeps at most one explanation open for each
 * Explanation.
 */
#include "ui/windows/explanation.h"

#include <algorithm>

#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/form.h"

using engine::Panel;

namespace {
// From its left end.
constexpr float tail = 31;
}  // namespace

Panel& addBubble(Panel& window, const std::string& text) {
    Panel& bubble = loadLayout(window, "ui/patient_says.layout", 2);
    window.setSpot(bubble, {.free = true});
    auto& words = engine::widget<engine::Label>(bubble, "words");
    words.setText(text);
    // Long ones get more room.
    constexpr float around = 36;
    const engine::Size size = bubble.size();
    // The layout's height is the least: words 80 high ask for 116, and a bubble that is 100 high
    // grows to that.
    bubble.setSize({size.width, std::max(size.height, words.size().height + around)});
    bubble.arrange();
    return bubble;
}

void standOver(Panel& bubble, engine::Point place, float right_edge) {
    const float width = bubble.size().width;
    // With a width of 300, a place at 700 and an edge at 800, the right end would be at 700 - 31 +
    // 300 = 969, so it turns. The anchor then is 1 - 31 / 300, and the bubble reaches from 431 to
    // 731.
    const bool turns = place.x - tail + width > right_edge;
    bubble.find("to_the_right")->setVisible(!turns);
    bubble.find("to_the_left")->setVisible(turns);
    bubble.setAnchor({turns ? 1 - tail / width : tail / width, 0});
    bubble.setPosition(place);
}

void Explanation::toggle(Panel& window, engine::Node& sign, const std::string& text) {
    // Compared before close(), which removes the bubble that this depends on.
    const bool same = bubble_ && sign_.get() == &sign;
    close();
    if (same) return;
    Panel& bubble = addBubble(window, text);
    const engine::Point top = window.toLocal(sign.toScreen({sign.size().width / 2, sign.size().height}));
    standOver(bubble, top, window.size().width);
    closeOnTouch(bubble);
    bubble_ = bubble;
    sign_ = sign;
}

void Explanation::close() {
    if (bubble_) bubble_->remove();
}
