// What a full hospital takes of the processor, in a window of 1920 by 1080: 40 rooms and 1,000 people.
// Without a display nothing is sent to one; with Xvfb it is: xvfb-run -s "-screen 0 1920x1080x24" bench/run
// frame_hospital
#include <SDL.h>

#include <cmath>
#include <cstdlib>

#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/map/tile_mgr.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "figure.h"
#include "full_hospital.h"
#include "lone_game.h"
#include "walkers.h"

using engine::Point;

namespace {

constexpr std::size_t people = 1000;
constexpr Point middle{1536, 768};

// Of the map, as it is tiled: along one of its axes, and along the other.
Point onMap(float along, float across) {
    return middle + Point{(along - across) * 32, (along + across) * 16};
}

// Everybody walks along one of the axes, to and fro.
void walk(const std::vector<Walker*>& walkers, int step) {
    for (std::size_t i = 0; i < walkers.size(); ++i) {
        const auto number = static_cast<float>(i);
        const float way =
            std::abs(std::fmod(number * 7.3f + static_cast<float>(step) * 0.02f, 60.f) - 30.f) - 15;
        const float lane = std::fmod(number * 3.7f, 30.f) - 15;
        walkers[i]->walk(i % 2 ? onMap(way, lane) : onMap(lane, way), step);
        walkers[i]->setZ(2000 + static_cast<int>(-way - lane));
    }
}

// In per cent of one core, over some seconds.
void measure(const char* what, double mark, const std::function<void(int step)>& move) {
    // Until everybody has been read and drawn once.
    constexpr double settling = 5, measured = 6;
    const auto start = Stopwatch::now();
    double before = 0, begun = 0;
    int step = 0;
    engine::RunSettings run{.window = {.title = "bench", .width = 1920, .height = 1080}};
    run.beside = [&] {
        move(step++);
        const double seconds = milliseconds(start) / 1000;
        if (before == 0 && seconds > settling) before = processorSeconds(), begun = seconds;
        if (before > 0 && seconds > begun + measured) run.seconds = engine::clock().now();
    };
    engine::run(engine::engine(), run);
    figure(what, (processorSeconds() - before) / (milliseconds(start) / 1000 - begun) * 100, "%", mark);
}

}  // namespace

int main(int, char**) {
    if (!std::getenv("DISPLAY")) ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    LoneGame game;
    engine::Node& map = engine::stage().scene().adopt(MapMgr::getInstance().begin());
    while (!MapMgr::getInstance().getIsMapInitFinish()) game.engine.frame(1.0 / 60);
    TileMgr::getInstance().begin(MapMgr::getInstance().plan(), "1", engine::random());
    ObjectsLoader::getInstance().begin();
    MapMgr::getInstance().moveToFocus(middle);
    showRooms(map, 40, [](int column, int row) {
        return onMap(static_cast<float>(column) * 5.5f - 14, static_cast<float>(row) * 5.5f - 14);
    });
    const std::vector<Walker*> walkers = addWalkers(map, people);

    measure("a full hospital in motion, of a core", 50, [&](int step) { walk(walkers, step); });
    figure("  its memory", megabytes("VmRSS:"), "MB", 300);
    figure("  of it frames", static_cast<double>(engine::spriteFrames().bytes()) / 1e6, "MB");
    measure("while the player pans over it", 0, [&](int step) {
        walk(walkers, step);
        MapMgr::getInstance().moveToFocus(middle +
                                          Point{std::sin(static_cast<float>(step) * 0.02f) * 300, 0});
    });
    // Wherever it has come to rest, more or less may go on in view.
    MapMgr::getInstance().moveToFocus(middle);
    measure("while nobody moves", 10, [](int) {});
    measure("while it is hidden", 10, [&](int step) {
        for (Uint32 id = 1; step == 0 && id < 20; ++id) {
            if (SDL_Window* const window = SDL_GetWindowFromID(id)) SDL_HideWindow(window);
        }
        walk(walkers, step);
    });
    return verdict();
}
