// How long a frame takes to draw while the player pans over 40 rooms, wall to wall, near and far.
#include <string>

#include "app/map/map_mgr.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "figure.h"
#include "full_hospital.h"
#include "lone_game.h"

using engine::Point;

namespace {

constexpr Point middle{1536, 768};

double pan(engine::Node& map, float zoom) {
    map.setScale(zoom);
    engine::Canvas canvas;
    // Begins in the middle again for each zoom, then drifts on through all tries: 300 frames lead
    // 300 to the right and 150 along the other axis.
    Point seen = middle;
    return bestOf(4, 75, [&] {
        seen = seen + Point{1, 0.5f};
        // Brings the seen point to the middle of the window. The way is multiplied by the zoom, so
        // at zoom 2 a step of 1 moves the map by 2.
        map.setPosition(Point{480, 320} + (Point{map.size().width / 2, map.size().height / 2} - seen) * zoom);
        // No frame of the engine runs in here, so the figure is for drawing alone.
        canvas.begin(960, 640);
        engine::engine().draw(canvas);
    });
}

}  // namespace

int main(int, char**) {
    LoneGame game;
    engine::Node& map = engine::stage().scene().adopt(MapMgr::getInstance().begin());
    while (!MapMgr::getInstance().getIsMapInitFinish()) game.engine.frame(1.0 / 60);
    showRooms(map, 40, [](int x, int y) {
        // A slanted grid, twice as wide as it is high: x = 3, y = 1 lies 352 to the right of the
        // middle and 88 before it on the other axis.
        return middle + Point{static_cast<float>(x - y) * 176, static_cast<float>(x + y - 5) * 88};
    });
    // Until the lamps are off.
    for (int i = 0; i < 180; ++i) game.engine.frame(1.0 / 60);
    // The caption keeps three characters of the number: 0.600000 becomes 0.6.
    for (const float zoom : {0.6f, 0.8f, 1.f, 2.f})
        figure(("40 rooms side by side, a frame drawn at zoom " + std::to_string(zoom).substr(0, 3)).c_str(),
               pan(map, zoom), "ms", 16);
    return verdict();
}
