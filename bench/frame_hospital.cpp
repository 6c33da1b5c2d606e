// What a full hospital takes of the processor, in a window of 1920 by 1080: 40 rooms and 1,000 people.
// Without a display nothing is sent to one; with Xvfb it is: xvfb-run -s "-screen 0 1920x1080x24" bench/run
// frame_hospital
#include <SDL.h>
#include <sys/resource.h>

#include <cmath>
#include <cstdlib>

#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/map/tile_mgr.h"
#include "app/rooms/room_view.h"
#include "data/rooms.h"
#include "data/table.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "figure.h"
#include "lone_game.h"
#include "walkers.h"

using engine::Point;

namespace {

constexpr int columns = 8, rooms = 40;
constexpr std::size_t people = 1000;
constexpr Point middle{1536, 768};

// Of the map, as it is tiled: along one of its axes, and along the other.
Point onMap(float along, float across) {
    return middle + Point{(along - across) * 32, (along + across) * 16};
}

void furnish(engine::Node& map) {
    const auto& types = vexa_table_build::get_all_data();
    auto type = types.begin();
    for (int i = 0; i < rooms; ++i) {
        while (type->building_x < 10) ++type;
        auto& room = static_cast<RoomView&>(
            map.adopt(makeRoomView({.type = type->id, .door = Side::right}), 2000 - i));
        room.setPosition(
            onMap(static_cast<float>(i % columns) * 5.5f - 14, static_cast<float>(i / columns) * 5.5f - 14));
        if (++type == types.end()) type = types.begin();
    }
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

double processorSeconds() {
    rusage used{};
    getrusage(RUSAGE_SELF, &used);
    const auto seconds = [](const timeval& time) {
        return static_cast<double>(time.tv_sec) + time.tv_usec / 1e6;
    };
    return seconds(used.ru_utime) + seconds(used.ru_stime);
}

// In per cent of one core, over some seconds.
void measure(const char* what, double mark, const std::function<void(int step)>& move) {
    // Until everybody has been read and drawn once.
    constexpr double settling = 5, measured = 6;
    const auto start = Stopwatch::now();
    double before = 0;
    int step = 0;
    engine::RunSettings run{.window = {.title = "bench", .width = 1920, .height = 1080}};
    run.beside = [&] {
        move(step++);
        const double seconds = milliseconds(start) / 1000;
        if (before == 0 && seconds > settling) before = processorSeconds();
        if (seconds > settling + measured) run.seconds = engine::clock().now();
    };
    engine::run(engine::engine(), run);
    figure(what, (processorSeconds() - before) / measured * 100, "%", mark);
}

}  // namespace

int main() {
    if (!std::getenv("DISPLAY")) ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    LoneGame game;
    engine::Node& map = engine::stage().scene().adopt(MapMgr::getInstance().Init());
    while (!MapMgr::getInstance().getIsMapInitFinish()) game.engine.frame(1.0 / 60);
    TileMgr::getInstance().Init(MapMgr::getInstance().plan(), "1", engine::random());
    ObjectsLoader::getInstance().Init();
    MapMgr::getInstance().MoveToFocus(middle);
    furnish(map);
    const std::vector<Walker*> walkers = addWalkers(map, people);

    measure("a full hospital in motion, of a core", 50, [&](int step) { walk(walkers, step); });
    figure("  its memory", megabytes("VmRSS:"), "MB", 300);
    figure("  of it frames", static_cast<double>(engine::spriteFrames().bytes()) / 1e6, "MB");
    measure("while the player pans over it", 0, [&](int step) {
        walk(walkers, step);
        MapMgr::getInstance().MoveToFocus(middle +
                                          Point{std::sin(static_cast<float>(step) * 0.02f) * 300, 0});
    });
    measure("while nobody moves", 10, [](int) {});
    measure("while it is hidden", 10, [&](int step) {
        for (Uint32 id = 1; step == 0 && id < 20; ++id) {
            if (SDL_Window* const window = SDL_GetWindowFromID(id)) SDL_HideWindow(window);
        }
        walk(walkers, step);
    });
    return missedMarks();
}
