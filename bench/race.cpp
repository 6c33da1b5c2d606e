// The unions' race: five runners who change their looks on the way, while the view goes with one of them.
#include <algorithm>
#include <string>
#include <vector>

#include "app/unions/union_mgr.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "figure.h"
#include "framework/serialize.h"
#include "lone_game.h"
#include "net/server_messages.h"
#include "ui/unions/race_view.h"

namespace {

// Ranks 0 to 4 belong to the unions 1 to 5, with medals from 40,000 down to 38,000. Ids and medals
// are strings, ranks are numbers.
Value runners() {
    std::vector<Value> all;
    for (int rank = 0; rank < 5; ++rank) {
        const Value about = {{"union_id", std::to_string(rank + 1)},
                             {"name", "The Night Shift"},
                             {"medal", std::to_string(40'000 - rank * 500)},
                             {"icon", 1},
                             {"icon_bg", 1},
                             {"icon_color", 1}};
        all.push_back({{"rank", rank}, {"union_info", about}});
    }
    return Value::list(std::move(all));
}

}  // namespace

int main(int, char**) {
    LoneGame game;
    UILayers::getInstance().initLayer(engine::stage().scene());
    UnionMgr::getInstance().begin();
    auto& messages = ServerMessages::getInstance();
    // Names union 2 as the player's own before the race begins. In the list above that is the
    // runner of rank 1.
    messages.dispatch("get_union_info_resp", {{"rt", serialize({{"union_id", "2"}})}});

    auto& page = engine::loadLayout(engine::stage().scene(), "ui/ui/union_race.layout");
    page.setPosition({480, 320});
    // Made before the runners are announced, so that the view is already there when their message
    // comes in.
    const UnionMatchView race(page, page);
    messages.dispatch("get_union_match_resp", {{"rt", serialize(runners())}});
    require(UnionMatch::getInstance().runners().size() == 5, "nobody runs");
    engine::Canvas canvas;
    std::vector<double> took;
    // 480 frames of a 60th of a second are eight seconds of the race. Each time covers both moving
    // and drawing.
    while (took.size() < 480) {
        const auto start = Stopwatch::now();
        game.engine.frame(1.0 / 60);
        canvas.begin(960, 640, 1);
        game.engine.draw(canvas);
        took.push_back(milliseconds(start));
    }
    // Sorted so that the place in the list tells the share of faster frames: 480 * 99 / 100 is
    // 475, and four frames are left behind it.
    std::ranges::sort(took);
    figure("the unions' race: 99 of 100 frames, drawn", took[took.size() * 99 / 100], "ms", 16);
    return verdict();
}
