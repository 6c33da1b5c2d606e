// What the people cost at 1920 by 1080: the memory of everybody there is, and a frame while 300 of them walk.
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "figure.h"
#include "walkers.h"

namespace {

constexpr int width = 1920, height = 1080;
// The scene stays 640 units high: 1080 / 640 is 1.6875 pixels a unit, which makes it about 1138
// units wide.
constexpr float scale = height / 640.f;
constexpr std::size_t everybody = 251;

// Spreads people by their number and wraps them within 1100 by 600 units, inside the scene. Number
// 12 starts at 64, 36. Each step moves one unit across, every second one a unit down.
engine::Point placeOf(int number, int step) {
    return {static_cast<float>((number * 97 + step) % 1100),
            static_cast<float>((number * 53 + step / 2) % 600)};
}

void measure(engine::Engine& engine) {
    engine::Canvas canvas;
    const auto drawFrame = [&] { canvas.update(width, height, scale, [&] { engine.draw(canvas); }); };
    // Drawn once before memory is read, so that what the first frame takes is not put down to the
    // people.
    drawFrame();
    const double before = megabytes("VmRSS:");

    auto start = Stopwatch::now();
    std::vector<Walker*> walkers = addWalkers(engine::stage().scene(), everybody);
    figure("a new kind of person holds up the game for", milliseconds(start) / everybody, "ms", 2);
    start = Stopwatch::now();
    int step = 0;
    // Moves the first so many walkers only; the others stay in the scene and are still part of the
    // frame.
    const auto walk = [&](std::size_t moving) {
        ++step;
        for (std::size_t i = 0; i < moving; ++i) walkers[i]->walk(placeOf(static_cast<int>(i), step), step);
        engine.frame(1.0 / 60);
        drawFrame();
    };
    walk(everybody);
    engine::spriteFrames().finish();
    figure("until none of 251 new kinds is a shadow any more", milliseconds(start), "ms");
    walk(everybody);
    figure("the memory of 251 kinds of people, each walking", megabytes("VmRSS:") - before, "MB", 120);

    for (Walker* walker : walkers) walker->remove();
    walkers = addWalkers(engine::stage().scene(), 300);
    // One frame and finish() come before the timing, so that loading does not count as walking.
    walk(300);
    engine::spriteFrames().finish();
    figure("a frame while 300 people walk, 1920 x 1080", bestOf(5, 60, [&] { walk(300); }), "ms", 8);
    figure("  while 30 of them walk", bestOf(5, 60, [&] { walk(30); }), "ms");
    figure("  while nobody moves", bestOf(5, 60, [&] { walk(0); }), "ms", 1);

    for (Walker* walker : walkers) walker->remove();
    // Two seconds of game time pass before the pictures are counted.
    for (int i = 0; i < 120; ++i) engine.frame(1.0 / 60);
    figure("what their pictures take after they have gone",
           static_cast<double>(engine::spriteFrames().bytes()) / 1e6, "MB", 20);
}

}  // namespace

int main(int, char**) {
    engine::Engine engine(
        {.size = {width / scale, 640}, .scale = scale, .resources = {GAME_RESOURCES, GAME_ART}});
    measure(engine);
    return verdict();
}
