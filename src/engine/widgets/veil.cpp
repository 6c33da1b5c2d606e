#include "engine/widgets/veil.h"

#include "engine/sprite.h"
#include "engine/stage.h"

namespace engine {

namespace {

// Dusk, not soot: what lies below keeps its colours.
constexpr Color dusk{24, 27, 52, 255};

}  // namespace

Veil::Veil(float darkness) : shade_(add<ColorLayer>(dusk, Size{})) {
    setAnchor({0, 0});
    setTouchEnabled(true);
    shade_.setOpacity(darkness);
    shade_.setZ(-1);
    shade_.setAnchor({0, 0});
    setSpot(shade_, {.free = true});
}

void Veil::entered() {
    // A window that is arranged anew leaves it where it is.
    if (auto* const window = dynamic_cast<Panel*>(parent())) window->setSpot(*this, {.free = true});
    everyFrame([this](double) { cover(); });
    cover();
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
