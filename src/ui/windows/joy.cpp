/*
 * Adds rays that stay and confetti that removes itself to a veil.
 */
#include "ui/windows/joy.h"

#include "engine/action.h"
#include "engine/sprite.h"
#include "engine/widgets/veil.h"

void addJoy(engine::Veil& veil) {
    constexpr float rays_scale = 2.2f, confetti_scale = 2.4f;
    auto& rays = veil.add<engine::Sprite>("joy/rays.png");
    veil.setSpot(rays, {.offset = {0, 190}});
    rays.setScale(rays_scale);
    // It bursts, sinks and is gone.
    auto& confetti = veil.add<engine::Sprite>("joy/confetti.png");
    veil.setSpot(confetti, {.offset = {0, 60}});
    // Starts at a third, 0.8, and springs to 2.4 within half a second.
    confetti.setScale(confetti_scale / 3);
    confetti.run(engine::scaleTo(0.5, confetti_scale).eased(engine::Ease::backOut));
    // Runs beside the growing: after 0.4 s it sinks for 4 s, fades during the last 1.5 of them and
    // is removed at 4.4 s.
    confetti.run(
        sequence(engine::wait(0.4),
                 together(engine::moveBy(4, {0, -320}), sequence(engine::wait(2.5), engine::fadeOut(1.5))),
                 engine::removeNode()));
}
