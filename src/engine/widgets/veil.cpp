#include "engine/widgets/veil.h"

#include "engine/early_taps.h"
#include "engine/sprite.h"
#include "engine/stage.h"

namespace engine {

Veil::Veil(float darkness) {
    setAnchor({0, 0});
    setTouchEnabled(true);
    auto& shade = add<ColorLayer>(Color{0, 0, 0, 255}, Size{});
    shade.setOpacity(darkness);
    shade.setZ(-1);
    setBackground(shade);
}

void Veil::entered() {
    // A window that is arranged anew leaves it where it is.
    if (auto* const window = dynamic_cast<Panel*>(parent())) window->setSpot(*this, {.free = true});
    everyFrame([this](double) { cover(); });
    cover();
    ignoreEarlyTaps(*this);
}

// The screen may change its size, and so may the window around which it lies.
void Veil::cover() {
    const Size screen = stage()->size();
    const Point corner = parent()->toLocal({0, 0}), other = parent()->toLocal({screen.width, screen.height});
    const Size needed{other.x - corner.x, other.y - corner.y};
    if (corner == position() && needed == size()) return;
    setPosition(corner);
    setSize(needed);
    arrange();
}

}  // namespace engine
