/*
 * Adds one animated sprite to the window layer and leaves it to its actions, which play the
 * frames, move it and fade it side by side. Its name in the layer is what keeps a second one from
 * appearing until it has removed itself.
 */
#include "app/views/death_banner.h"

#include <algorithm>

#include "app/views/ui_layers.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/frames.h"
#include "engine/sprite.h"
#include "engine/stage.h"

using namespace engine;

namespace {

constexpr const char* name = "death";
constexpr int under_buttons = -3;
constexpr float below_screen = 10, below_top = 100;

}  // namespace

void showDeath() {
    Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer || std::ranges::count(layer->children(), name, &Node::name)) return;
    const Frames frames("status_icon/patient_death", "patient_death");
    if (!frames) return;
    const Size screen = stage().size();
    const float middle = screen.width / 2;
    auto& banner = layer->add<Sprite>();
    banner.setName(name);
    banner.setZ(under_buttons);
    banner.setImage(frames.at(0));
    banner.setScale(std::max(1.0f, screen.width / frames.size().width));
    banner.setPosition({middle, -below_screen});
    banner.run(sequence(wait(0.1), repeatForever(animate(frames, 1.0 / 24))));
    // Rise, rest and second rise take 4 seconds, as do the wait and the fading below, so the
    // removal comes just as the path ends.
    banner.run(sequence(moveTo(1.5, {middle, screen.height / 2}).eased(Ease::bounceIn), wait(1),
                        moveTo(1.5, {middle, screen.height - below_top})));
    banner.run(sequence(wait(1), fadeOut(3), removeNode()));
}
