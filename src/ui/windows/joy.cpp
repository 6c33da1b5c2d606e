#include "ui/windows/joy.h"

#include <cmath>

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
    confetti.setScale(confetti_scale / 3);
    confetti.run(engine::scaleTo(0.5, confetti_scale).eased(engine::Ease::backOut));
    confetti.run(
        sequence(engine::wait(0.4),
                 together(engine::moveBy(4, {0, -320}), sequence(engine::wait(2.5), engine::fadeOut(1.5))),
                 engine::removeNode()));
}

void throwConfetti(engine::Node& sky, engine::Point from) {
    constexpr int pieces = 12;
    constexpr engine::Color colours[] = {{255, 206, 84}, {244, 143, 177}, {100, 200, 240}, {124, 200, 120}};
    constexpr double bursts = 0.25, sinks = 0.9, fades = 0.3;
    for (int i = 0; i < pieces; ++i) {
        const float turn = 6.2832f * static_cast<float>(i) / pieces, far = i % 2 ? 120.f : 84.f;
        const engine::Point way{far * std::cos(turn), far * std::sin(turn)};
        auto& piece = sky.add<engine::Sprite>("img/leaf.png");
        piece.setPosition(from);
        piece.setScale(2.2f);
        piece.setTint(colours[i % 4]);
        piece.run(engine::rotateBy(bursts + sinks, way.x < 0 ? -500.f : 500.f));
        piece.run(sequence(engine::moveBy(bursts, way + engine::Point{0, 30}).eased(engine::Ease::sineOut),
                           together(engine::moveBy(sinks, {way.x / 4, -200}).eased(engine::Ease::sineIn),
                                    sequence(engine::wait(sinks - fades), engine::fadeOut(fades))),
                           engine::removeNode()));
    }
}
