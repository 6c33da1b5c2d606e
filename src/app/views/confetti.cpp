/*
 * Throws twelve tinted leaves from one point, each with its own path and spin, and removes them
 * together through the node that holds them. The caller gets that node, which lasts 1.15 seconds.
 */
#include "app/views/confetti.h"

#include <cmath>
#include <numbers>

#include "engine/action.h"
#include "engine/sprite.h"

engine::Node& throwConfetti(engine::Node& sky, engine::Point from, engine::Size reach) {
    constexpr int pieces = 12;
    constexpr engine::Color colours[] = {{255, 206, 84}, {244, 143, 177}, {100, 200, 240}, {124, 200, 120}};
    constexpr double bursts = 0.25, sinks = 0.9, fades = 0.3;
    constexpr float rises = 30, high = 55;
    auto& burst = sky.add<engine::Node>();
    burst.setPosition(from);
    burst.run(sequence(engine::wait(bursts + sinks), engine::removeNode()));
    for (int i = 0; i < pieces; ++i) {
        // Two rings of them.
        const float turn = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / pieces,
                    far = i % 2 ? 1 : 0.7f;
        // With a reach of 100 by 50, piece 0 goes 70 to the right, and piece 3, on the outer ring,
        // 50 straight up.
        const engine::Point way{far * reach.width * std::cos(turn), far * reach.height * std::sin(turn)};
        auto& piece = burst.add<engine::Sprite>("img/leaf.png");
        piece.setScale(reach.height / high);
        piece.setTint(colours[i % 4]);
        piece.run(engine::rotateBy(bursts + sinks, way.x < 0 ? -500.f : 500.f));
        // After the burst a leaf drifts a quarter of its way further out while it sinks, and fades
        // during the last 0.3 seconds.
        piece.run(sequence(
            engine::moveBy(bursts, way + engine::Point{0, rises}).eased(engine::Ease::sineOut),
            together(engine::moveBy(sinks, {way.x / 4, -1.7f * reach.height}).eased(engine::Ease::sineIn),
                     sequence(engine::wait(sinks - fades), engine::fadeOut(fades)))));
    }
    return burst;
}
