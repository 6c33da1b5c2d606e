// What the people cost: everybody there is, at once, at 1920 by 1080. And the time of a frame while 300 of
// them walk.
#include <cmath>
#include <filesystem>
#include <thread>
#include <vector>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/frames.h"
#include "engine/image_cache.h"
#include "engine/node.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "figure.h"

namespace {

constexpr int width = 1920, height = 1080;
constexpr float scale = height / 640.f;

std::vector<std::string> sheetsOfPeople() {
    std::vector<std::string> sheets;
    for (const auto* folder : {"doctor", "nurse", "cleaner", "patient"}) {
        for (const auto& file :
             std::filesystem::directory_iterator(std::string(GAME_ART "/model/") + folder)) {
            if (file.path().extension() == ".sheet")
                sheets.push_back(std::string("model/") + folder + "/" + file.path().stem().string());
        }
    }
    std::sort(sheets.begin(), sheets.end());
    return sheets;
}

// Draws itself, as the people in the hospital do.
class Walker : public engine::Node {
 public:
    Walker(engine::Frames frames, int number) : frames_(std::move(frames)), number_(number) {}

    void walk(int step) {
        setPosition({static_cast<float>((number_ * 97 + step) % 1060),
                     static_cast<float>((number_ * 53 + step / 2) % 560)});
        frame_ = step / 5 % frames_.count();
    }
    void draw(engine::Canvas& canvas, const engine::Transform& world, float opacity) const override {
        canvas.image(world, *frames_.at(frame_), {opacity});
    }

 private:
    engine::Frames frames_;
    int number_, frame_ = 0;
};

engine::Frames animationOf(const std::string& sheet, const char* name) {
    return engine::Frames(sheet, std::filesystem::path(sheet).filename().string() + "_" + name);
}

void measure(engine::Engine& engine) {
    engine::Canvas canvas;
    const auto drawFrame = [&] { canvas.update(width, height, scale, [&] { engine.draw(canvas); }); };
    drawFrame();
    const double before = megabytes("VmRSS:");

    const std::vector<std::string> sheets = sheetsOfPeople();
    std::vector<Walker*> walkers;
    const auto begin = Stopwatch::now();
    for (const std::string& sheet : sheets) {
        if (const engine::Frames run = animationOf(sheet, "run_a")) {
            walkers.push_back(&engine::stage().scene().add<Walker>(run, static_cast<int>(walkers.size())));
            walkers.back()->walk(0);
            run.there();
        }
    }
    figure("a new kind of person holds up the game for",
           milliseconds(begin) / static_cast<double>(sheets.size()), "ms", 1);
    const auto start = Stopwatch::now();
    engine::spriteFrames().finish();
    figure("until nobody is a shadow any more", milliseconds(start), "ms");
    drawFrame();
    figure("memory of all people, each walking", megabytes("VmRSS:") - before, "MB", 120);
    std::printf("  %zu people\n", walkers.size());

    while (walkers.size() > 300) walkers.back()->remove(), walkers.pop_back();
    for (std::size_t i = 0; walkers.size() < 300; ++i) {
        if (const engine::Frames run = animationOf(sheets[i], "run_b"))
            walkers.push_back(&engine::stage().scene().add<Walker>(run, static_cast<int>(i * 3)));
    }
    engine::spriteFrames().finish();
    int step = 0;
    const auto walk = [&](int moving) {
        ++step;
        for (int i = 0; i < moving; ++i) walkers[i]->walk(step);
        engine.frame(1.0 / 60);
        drawFrame();
    };
    figure("a frame while 300 people walk, 1920 x 1080", bestOf(5, 60, [&] { walk(300); }), "ms", 8);
    figure("a frame while 30 of them walk", bestOf(5, 60, [&] { walk(30); }), "ms");
    figure("a frame in which nobody moves", bestOf(5, 60, [&] { walk(0); }), "ms", 1);

    while (!walkers.empty()) walkers.back()->remove(), walkers.pop_back();
    for (int i = 0; i < 120; ++i) engine.frame(1.0 / 60);
    figure("what their pictures take after they have gone", engine::spriteFrames().bytes() / 1e6, "MB", 20);
}

}  // namespace

int main() {
    engine::Engine engine(
        {.size = {width / scale, 640}, .scale = scale, .resources = {GAME_RESOURCES, GAME_ART}});
    measure(engine);
    return missedMarks();
}
