/*
 * Sends a whirling sprite over the map from one piece of litter to the next, and lets each piece
 * rise as it arrives. litterInView picks the pieces and moves the view if none is in sight, and
 * whirlOver puts them in order and builds one sequence for the whole way. The pieces don't know
 * the cyclone: their delays are reckoned from the same durations, so a change to its timing has to
 * go into both. Every picture removes itself at the end.
 */
#include "app/people/cyclone.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/map/heights.h"
#include "app/map/map_view.h"
#include "app/people/floor_pictures.h"
#include "app/people/person_camera.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/frames.h"
#include "engine/sprite.h"

using namespace engine;
using hospital::Litter;

namespace {

constexpr double frame_seconds = 1.0 / 12;
constexpr double comes = 0.6, shortest = 2.6, longest = 4, for_each = 0.3, lifts = 0.7;
constexpr float from_aside = 260;

// What is on the screen, or will be when the player is shown some.
std::vector<const Litter*> litterInView(const Node& map, const hospital::Hospital& hospital) {
    const MapView view(map);
    const float width = map.size().width;
    std::vector<const Litter*> seen, unseen;
    for (const Litter& litter : hospital.litter)
        (view.shows(middleOf(litter.tile, width)) ? seen : unseen).push_back(&litter);
    // Without any litter this returns an empty list, and the map stays where it is.
    if (!seen.empty() || unseen.empty()) return seen;
    const Tile place = unseen.front()->tile;
    showOnMap(place);
    // Just the extent of the view is used, laid around the new place. The first piece is at
    // distance zero from it, so the list keeps at least that one.
    const Point half = (view.to - view.from) * 0.5f, middle = middleOf(place, width);
    std::erase_if(unseen, [&](const Litter* litter) {
        const Point away = middleOf(litter->tile, width) - middle;
        return std::abs(away.x) > half.x || std::abs(away.y) > half.y;
    });
    return unseen;
}

// The litter lies until the cyclone is over it, and is whirled up into it.
void whirlUp(Node& map, const Litter& litter, double after) {
    constexpr float up = 100;
    Node& piece = addLitter(map, litter);
    // The piece keeps its place on the floor until its turn comes, and is then raised to the
    // height of the cyclone. It stays visible for the first 0.42 seconds of the lift and fades in
    // the last 0.28.
    piece.run(sequence(wait(after), call([&piece] { piece.setZ(over_map::sign); }),
                       together(moveBy(lifts, {0, up}).eased(Ease::sineIn), rotateBy(lifts, 720),
                                scaleTo(lifts, 0.3f), sequence(wait(0.6 * lifts), fadeOut(0.4 * lifts))),
                       removeNode()));
}

}  // namespace

void whirlOver(Node& map, const hospital::Hospital& hospital) {
    const float width = map.size().width;
    std::vector<const Litter*> pieces = litterInView(map, hospital);
    // From left to right, as the cyclone comes in from the left and leaves to the right.
    std::ranges::sort(pieces, {}, [&](const Litter* one) { return middleOf(one->tile, width).x; });

    const MapView view(map);
    std::vector<Point> stops;
    for (const Litter* const litter : pieces) stops.push_back(middleOf(litter->tile, width));
    // It is seen to whirl where nothing lies, too.
    if (stops.empty())
        stops = {(view.from + view.to) * 0.5f - Point{120, 0}, (view.from + view.to) * 0.5f + Point{120, 0}};
    const auto count = static_cast<double>(stops.size());
    // The whole way is kept within limits, whatever the number: 2 stops take 2.6 seconds, 1.3
    // each, 10 take 3, 0.3 each, and 20 take 4, 0.2 each.
    const double each = std::clamp(for_each * count, shortest, longest) / count;

    auto& cyclone = map.add<Sprite>();
    cyclone.setAnchor({0.5f, 0.08f});
    cyclone.setZ(over_map::sign);
    cyclone.setPosition(stops.front() - Point{from_aside, 0});
    cyclone.run(repeatForever(animate(Frames("effect/cyclone", "cyclone"), frame_seconds)));
    cyclone.setScale(0.3f);
    std::vector<Action> way;
    // The first stop is reached while coming in, so the loop below begins with the second.
    way.push_back(together(moveTo(comes, stops.front()).eased(Ease::sineOut), scaleTo(comes, 1)));
    for (std::size_t i = 1; i < stops.size(); ++i) way.push_back(moveTo(each, stops[i]));
    // The last piece gets the time to rise before the cyclone moves off.
    way.push_back(wait(lifts));
    way.push_back(
        together(moveBy(comes, {from_aside, 60}).eased(Ease::sineIn), scaleTo(comes, 0.3f), fadeOut(comes)));
    way.push_back(removeNode());
    cyclone.run(inSequence(std::move(way)));
    // Pieces and stops have the same order, so piece i starts when stop i is reached: with two of
    // them after 0.6 and 1.9 seconds. For the made-up stops there are no pieces, and the loop does
    // nothing.
    for (std::size_t i = 0; i < pieces.size(); ++i)
        whirlUp(map, *pieces[i], comes + each * static_cast<double>(i));
}
