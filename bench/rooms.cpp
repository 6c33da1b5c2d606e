// How soon a hospital of 40 rooms stands, what a frame costs while nothing in it moves, and how long one
// takes to draw while the player drags the map over it.
#include <algorithm>
#include <string>

#include "app/rooms/room_mgr.h"
#include "data/lang.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "figure.h"
#include "framework/serialize.h"
#include "full_hospital.h"
#include "lone_game.h"
#include "net/server_messages.h"

int main(int, char**) {
    LoneGame game;
    openGrounds(game.engine);

    auto& rooms = RoomMgr::getInstance();
    Tiles ground = wholeGround();
    const Value list = everyRoom(ground, 40);
    const auto start = Stopwatch::now();
    ServerMessages::getInstance().dispatch("build_info_resp", {{"rs", serialize(list)}});
    int frames = 0;
    for (; !rooms.isAllConstructionsCreated(); ++frames) game.engine.frame(1.0 / 60);
    // A frame is shown for a 60th of a second at least, however little it has to do.
    const double seen = std::max(milliseconds(start), frames * 1000.0 / 60);
    require(rooms.getAllRooms().size() == 40, "not all of them stand");
    const std::string hospital = "a hospital of " + std::to_string(rooms.getAllRooms().size()) + " rooms";
    figure((hospital + " stands after").c_str(), seen, "ms", 2000);
    figure("  a frame in which nothing moves, not drawn",
           bestOf(10, 1000, [&] { game.engine.frame(1.0 / 60); }), "ms", 0.05);

    constexpr int drags = 12, steps = 40;
    engine::Canvas canvas;
    double drawing = 0, longest = 0;
    for (int drag = 0; drag < drags; ++drag) {
        using Phase = engine::Touch::Phase;
        const float from = drag % 4 < 2 ? 600 : 200, way = drag % 4 < 2 ? -10 : 10;
        for (int step = 0; step <= steps; ++step) {
            const engine::Point finger{from + way * static_cast<float>(step),
                                       320 + way * static_cast<float>(step) / 2};
            const Phase phase = step == 0 ? Phase::began : step == steps ? Phase::ended : Phase::moved;
            engine::stage().touch(1, phase, finger);
            game.engine.frame(1.0 / 60);
            const auto begun = Stopwatch::now();
            canvas.begin(960, 640, 1);
            game.engine.draw(canvas);
            drawing += milliseconds(begun);
            longest = std::max(longest, milliseconds(begun));
        }
    }
    figure("  dragging the map over it, a frame drawn", drawing / (drags * (steps + 1)), "ms", 16);
    figure("  the longest of them", longest, "ms");
    figure("  its memory", megabytes("VmRSS:"), "MB", 300);
    return verdict();
}
