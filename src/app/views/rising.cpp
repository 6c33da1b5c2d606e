/*
 * Gives a node its resting place, moves it a little below that, half as large and invisible, and
 * runs one chain that brings it up, holds it, fades it and removes it. InSight picks the place
 * among seven candidates in map coordinates. Without a map the first one is taken unasked.
 */
#include "app/views/rising.h"

#include <algorithm>
#include <array>

#include "app/views/in_sight.h"
#include "engine/action.h"

using namespace engine;

namespace {

// Where the middle of its lower edge comes to rest: over the head, one higher, beside it, or above all that.
Point restOver(const Node& parent, Point head, const Rect& box, double seconds) {
    // A box 40 wide and 20 high gives a row of 22 and 40 aside: heights 3 and 25 over the head,
    // then both sides at -20, then 47, 69 and 91.
    constexpr float above = 3, beside = 20, below_top = 20;
    const float row = box.height + 2, aside = beside + box.width / 2;
    std::array<Point, 7> places = {{{0, above},
                                    {0, above + row},
                                    {aside, -below_top},
                                    {-aside, -below_top},
                                    {0, above + 2 * row},
                                    {0, above + 3 * row},
                                    {0, above + 4 * row}}};
    for (Point& place : places) place = place + head;
    auto& sight = InSight::getInstance();
    if (!sight.map()) return places.front();
    auto on_map = places;
    for (Point& place : on_map) place = sight.map()->toLocal(parent.toScreen(place));
    const int found = sight.stand({-box.width / 2, 0, box.width, box.height}, on_map, seconds);
    // A negative answer falls back to the place right over the head.
    return places[static_cast<std::size_t>(std::max(found, 0))];
}

}  // namespace

// `what` needs its parent and its position on the head beforehand, as both are read here.
void riseFromMap(Node& what, Rect box, double after) {
    constexpr double comes = 0.5, goes = 0.35;
    constexpr float way = 14, last_way = 10;
    const Point rests = restOver(*what.parent(), what.position(), box, after + rising_seconds) -
                        Point{box.x + box.width / 2, box.y};
    const float scale = what.scaleX();
    what.setPosition(rests - Point{0, way});
    what.setScale(scale / 2);
    what.setOpacityPassedOn(true);
    what.setOpacity(0);
    // After the wait the parts add up to rising_seconds: 0.5 + 0.75 + 0.35 = 1.6.
    what.run(sequence(wait(after),
                      together(moveTo(comes, rests).eased(Ease::out),
                               scaleTo(comes, scale).eased(Ease::backOut), fadeIn(0.2)),
                      wait(rising_seconds - comes - goes),
                      together(moveBy(goes, {0, last_way}), fadeOut(goes)), removeNode()));
}
