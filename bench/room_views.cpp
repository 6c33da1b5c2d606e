// How long a frame takes to draw while the player pans over 40 rooms, wall to wall.
#include <chrono>
#include <cstdio>

#include "app/application.h"
#include "app/map/map_mgr.h"
#include "app/views/rooms/room_view.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/table.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "shell/desktop.h"

using engine::Point;

namespace {

constexpr int columns = 8, rooms = 40;
constexpr Point middle{1536, 768};

double milliseconds(std::chrono::steady_clock::time_point since) {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - since).count();
}

// Wall to wall, each type in turn.
void furnish(engine::Node& map) {
    const auto& types = vexa_table_build::get_all_data();
    auto type = types.begin();
    for (int i = 0; i < rooms; ++i) {
        while (type->building_x < 10) ++type;
        auto& room = static_cast<RoomView&>(
            map.adopt(makeRoomView({.type = type->id, .door = Side::right}), rooms - i));
        const int x = i % columns, y = i / columns;
        room.setPosition(
            {map.size().width / 2 + static_cast<float>(x - y) * 176, 400 + static_cast<float>(x + y) * 88});
        if (++type == types.end()) type = types.begin();
    }
}

double drawing(engine::Node& map, float zoom) {
    map.setScale(zoom);
    engine::Canvas canvas;
    constexpr int frames = 300;
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < frames; ++i) {
        const Point seen = middle + Point{static_cast<float>(i), static_cast<float>(i) / 2};
        map.setPosition(Point{480, 320} + (Point{map.size().width / 2, map.size().height / 2} - seen) * zoom);
        canvas.begin(960, 640);
        engine::engine().draw(canvas);
    }
    return milliseconds(start) / frames;
}

}  // namespace

int main() {
    engine::Engine engine({.resources = {GAME_RESOURCES, GAME_ART}});
    DesktopShell shell({});
    Application application(shell, {.messages = *proto::load(GAME_RESOURCES)});
    loadTables(GAME_RESOURCES "/data");
    loadTexts(GAME_RESOURCES "/data/lang");
    engine::Node& map = engine::stage().scene().adopt(MapMgr::getInstance().Init());
    for (int i = 0; i < 30; ++i) engine.frame(1.0 / 60);

    furnish(map);
    for (const float zoom : {0.6f, 0.8f, 1.f, 2.f})
        std::printf("panning at zoom %.1f: %.2f ms a frame (mark: 16)\n", static_cast<double>(zoom),
                    drawing(map, zoom));
}
