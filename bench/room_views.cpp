// How long a frame takes to draw while the player pans over 40 rooms, wall to wall, near and far.
#include <string>

#include "app/map/map_mgr.h"
#include "app/rooms/room_view.h"
#include "data/rooms.h"
#include "data/table.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "figure.h"
#include "lone_game.h"

using engine::Point;

namespace {

constexpr int columns = 8, rooms = 40;
constexpr Point middle{1536, 768};

// Each type in turn.
void furnish(engine::Node& map) {
    const auto& types = vexa_table_build::get_all_data();
    auto type = types.begin();
    for (int i = 0; i < rooms; ++i) {
        while (type->building_x < 10) ++type;
        auto& room = static_cast<RoomView&>(
            map.adopt(makeRoomView({.type = type->id, .door = Side::right}), rooms - i));
        const int x = i % columns, y = i / columns;
        room.setPosition(middle + Point{static_cast<float>(x - y) * 176, static_cast<float>(x + y - 5) * 88});
        if (++type == types.end()) type = types.begin();
    }
}

double pan(engine::Node& map, float zoom) {
    map.setScale(zoom);
    engine::Canvas canvas;
    Point seen = middle;
    return bestOf(4, 75, [&] {
        seen = seen + Point{1, 0.5f};
        map.setPosition(Point{480, 320} + (Point{map.size().width / 2, map.size().height / 2} - seen) * zoom);
        canvas.begin(960, 640);
        engine::engine().draw(canvas);
    });
}

}  // namespace

int main() {
    LoneGame game;
    engine::Node& map = engine::stage().scene().adopt(MapMgr::getInstance().Init());
    while (!MapMgr::getInstance().getIsMapInitFinish()) game.engine.frame(1.0 / 60);
    furnish(map);
    for (const float zoom : {0.6f, 0.8f, 1.f, 2.f})
        figure(("40 rooms side by side, a frame drawn at zoom " + std::to_string(zoom).substr(0, 3)).c_str(),
               pan(map, zoom), "ms", 16);
    return missedMarks();
}
