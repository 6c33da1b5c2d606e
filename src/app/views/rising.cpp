#include "app/views/rising.h"

#include <algorithm>
#include <vector>

#include "app/app.h"
#include "engine/action.h"

using namespace engine;

namespace {

constexpr float way = 28, last_way = 10, apart = 2;

// All that is rising, and where it comes to rest.
struct Risen {
    static constexpr Reset reset = Reset::session;

    struct One {
        Handle<> node;
        Point rests;
        Rect box;
    };
    std::vector<One> all = {};
};

Rect onScreen(const Node& parent, Point rests, const Rect& box) {
    const Point low = parent.toScreen(rests + Point{box.x, box.y}),
                high = parent.toScreen(rests + Point{box.x + box.width, box.y + box.height});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Over all those that are in its way.
Point freePlace(const Node& parent, Point rests, const Rect& box, const std::vector<Risen::One>& others) {
    const float scale = std::max(onScreen(parent, {}, {0, 0, 1, 1}).height, 0.01f);
    for (std::size_t looked = 0; looked < others.size(); ++looked) {
        const Rect mine = onScreen(parent, rests, box);
        const auto found = std::ranges::find_if(others, [&](const Risen::One& other) {
            return overlap(mine, onScreen(*other.node->parent(), other.rests, other.box));
        });
        if (found == others.end()) break;
        const Rect taken = onScreen(*found->node->parent(), found->rests, found->box);
        rests.y += (taken.y + taken.height - mine.y) / scale + apart;
    }
    return rests;
}

}  // namespace

void riseFromMap(Node& what, Rect box, double after) {
    constexpr double comes = 0.5, goes = 0.35;
    auto& others = app().record<Risen>().all;
    std::erase_if(others, [](const Risen::One& one) { return !one.node || !one.node->parent(); });
    const Point rests = freePlace(*what.parent(), what.position() + Point{0, way}, box, others);
    others.push_back({what, rests, box});
    const float scale = what.scaleX();
    what.setScale(scale / 2);
    what.setOpacityPassedOn(true);
    what.setOpacity(0);
    what.run(sequence(wait(after),
                      together(moveTo(comes, rests).eased(Ease::out),
                               scaleTo(comes, scale).eased(Ease::backOut), fadeIn(0.2)),
                      wait(rising_seconds - comes - goes),
                      together(moveBy(goes, {0, last_way}), fadeOut(goes)), removeNode()));
}
