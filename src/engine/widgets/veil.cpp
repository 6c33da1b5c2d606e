#include "engine/widgets/veil.h"

#include <algorithm>

#include "engine/action.h"
#include "engine/ground.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "engine/widgets/shake_head.h"
#include "engine/widgets/text_field.h"

namespace engine {

namespace {

// Dusk, not soot: what lies below keeps its colours.
constexpr Color dusk{24, 27, 52, 255};
constexpr float opaque = 255;
constexpr int fading = 92;

void findCrosses(Node& node, std::vector<Handle<>>& found) {
    if (!node.visible() || dynamic_cast<const Ground*>(&node)) return;
    // One that has gone already belongs to another veil.
    const bool isSeen = node.opacity() == opaque || node.running(fading);
    if (isSeen && node.name() == "close" && dynamic_cast<const Button*>(&node)) found.push_back(node);
    for (Node* const child : node.children()) findCrosses(*child, found);
}

bool holdsWords(const Node& node) {
    const auto* const field = dynamic_cast<const TextField*>(&node);
    if (!node.visible() || (field && !field->text().empty())) return node.visible();
    return std::ranges::any_of(node.children(), [](const Node* child) { return holdsWords(*child); });
}

}  // namespace

Veil::Veil(float darkness) : shade_(add<ColorLayer>(dusk, Size{})) {
    setAnchor({0, 0});
    setTouchEnabled(true);
    shade_.setOpacity(darkness);
    shade_.setZ(-1);
    shade_.setAnchor({0, 0});
    setSpot(shade_, {.free = true});
    onTouch([this](const Touch& touch) {
        if (touch.ended() && touch.tap) tappedBeside(touch.position);
        return true;
    });
}

void Veil::entered() {
    // A window that is arranged anew leaves it where it is.
    if (auto* const window = dynamic_cast<Panel*>(parent())) window->setSpot(*this, {.free = true});
    // By then it lies where it belongs.
    everyFrame([this, isFirst = true](double) mutable {
        cover();
        if (std::exchange(isFirst, false) && shown()) hideCrosses();
    });
    cover();
}

void Veil::left() {
    for (const Handle<>& cross : crosses_) {
        if (cross) cross->run(fadeIn(0.1), fading);
    }
}

// Of all that is drawn before it.
void Veil::hideCrosses() {
    for (Node* here = this; here->parent(); here = here->parent()) {
        for (Node* const other : here->parent()->children()) {
            if (other == here) break;
            findCrosses(*other, crosses_);
        }
    }
    for (const Handle<>& cross : crosses_) {
        cross->setOpacityPassedOn(true);
        cross->run(fadeOut(0.1), fading);
    }
}

void Veil::tappedBeside(Point position) {
    // Whoever has just missed a button at its edge wants no other window.
    constexpr float aside = 24;
    const auto all = children();
    const auto box = std::find_if(all.rbegin(), all.rend(), [](const Node* child) {
        return child->visible() && dynamic_cast<const Panel*>(child);
    });
    // Around a window it is a part of that; one that nobody looks through is no window's.
    Node* const window = z() < 0 ? parent() : box == all.rend() ? nullptr : *box;
    if (!window || shade_.opacity() == opaque) return;
    const Point at = window->toLocal(position);
    const Size size = window->size();
    if (Rect{0, 0, size.width, size.height}.contains(at)) return;
    const bool isNear = Rect{-aside, -aside, size.width + 2 * aside, size.height + 2 * aside}.contains(at);
    if (!isNear && !holdsWords(*window) && closeFrontWindow()) return;
    knocked()();
    shakeHead(*window);
}

// The screen may change its size, and so may the window around which it lies.
void Veil::cover() {
    const Size screen = stage()->size();
    const Point corner = parent()->toLocal({0, 0}), other = parent()->toLocal({screen.width, screen.height});
    const Size needed{other.x - corner.x, other.y - corner.y};
    if (corner == position() && needed == size()) return;
    setPosition(corner);
    setSize(needed);
    // A window that grows or shrinks is a frame ahead.
    constexpr float beyond = 0.1f;
    shade_.setPosition({-beyond * needed.width, -beyond * needed.height});
    shade_.setSize({(1 + 2 * beyond) * needed.width, (1 + 2 * beyond) * needed.height});
    arrange();
}

}  // namespace engine
