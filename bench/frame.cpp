// What a frame costs without drawing: a thousand nodes with actions running. And how soon the first one is
// seen.
#include <chrono>
#include <iostream>

#include "engine/action.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/node.h"
#include "engine/stage.h"

namespace {

double milliseconds(std::chrono::steady_clock::time_point since) {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - since).count();
}

}  // namespace

int main() {
    const auto start = std::chrono::steady_clock::now();
    engine::Engine engine({.resources = {GAME_RESOURCES, GAME_ART}});
    loadLayout(engine::stage().scene(), "ui/kit_sheet.layout");
    engine::Canvas canvas;
    canvas.begin(960, 640, 1, {174, 217, 130, 255});
    engine.draw(canvas);
    std::cout << "start to first frame: " << milliseconds(start) << " ms (mark: 500)\n";

    engine::stage().setScene(engine::make<engine::Node>());
    for (int i = 0; i < 1000; ++i) {
        engine::stage().scene().add<engine::Node>().run(repeatForever(sequence(
            engine::moveBy(0.7, {30, 0}), engine::moveBy(0.7, {-30, 0}).eased(engine::Ease::sineInOut))));
    }
    constexpr int frames = 10'000;
    const auto before = std::chrono::steady_clock::now();
    for (int i = 0; i < frames; ++i) engine.frame(1.0 / 60);
    std::cout << "a frame of 1,000 moving nodes: " << milliseconds(before) / frames << " ms (mark: 0.1)\n";
}
