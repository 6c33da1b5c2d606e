/*
 * Lets things on the map answer a finger: they are squashed and spring back, lamps blink and
 * leaves fly off. Sprites are registered with add() under a kind, which sets how far they stretch
 * and what they lose. touch() looks for the frontmost one that is really drawn under the finger
 * and tells whether a thing was stirred. The ground is a kind of its own, which only loses leaves
 * and leaves the touch unanswered.
 */
#include "app/map/stirring.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <iterator>

#include "app/map/cutout.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "data/map/tiles.h"
#include "engine/action.h"

using engine::Color;
using engine::Ease;
using engine::Point;
using engine::Sprite;

struct Stirring::Kind {
    // Has to match the kind that is given to add().
    std::string_view name;
    // How high it is when it is pressed down, and when it springs up.
    float low, high;
    // How many leaves it loses, and how far they fall.
    int leaves = 0;
    // How far below its start the outermost leaf ends, about; those from the middle fall less.
    float falls = 0;
};

namespace {

// The ground is never stretched, so its two heights are 1. Kinds without leaves leave the last two
// values at 0.
constexpr Stirring::Kind kinds[] = {
    {"tree", 0.94f, 1.04f, 8, 46},   {"flower", 0.8f, 1.12f, 4, 12}, {"grass", 0.8f, 1.12f, 3, 12},
    {"spring", 0.97f, 1.02f, 7, 26}, {"chair", 0.92f, 1.04f},        {"stone", 0.92f, 1.04f},
    {"pillar", 0.97f, 1.02f},        {"car", 0.86f, 1.08f},          {Stirring::ground, 1, 1, 12, 26},
};
constexpr int stirs = 1;

// Outlines and trunks lose nothing, and pavements neither.
bool isLeaf(Color colour, int least_colourful) {
    constexpr int dark = 150;
    const auto [low, high] = std::minmax({colour.r, colour.g, colour.b});
    // With 40 asked for, (90, 160, 60) is a leaf, as it is bright enough and its channels lie 100
    // apart; the grey (160, 160, 150) isn't. With 0 only the brightness counts.
    return high >= dark && high - low >= least_colourful;
}

// From so many places around a point of the picture.
void loseLeaves(const Sprite& picture, Point from, Point around, const Stirring::Kind& kind, int colourful) {
    constexpr double rises = 0.12, sinks = 0.5, fades = 0.15;
    constexpr float up = 9, golden_angle = 2.4f, lighter = 0.25f;
    engine::Node& map = *MapMgr::getInstance().getMap();
    for (int i = 0; i < kind.leaves; ++i) {
        // Turning by the golden angle keeps the places from lining up, and the root spreads them
        // evenly over the area instead of crowding the middle. Of 8 leaves the first lies at 0.25
        // of the way out, the last at 0.97.
        const float turn = golden_angle * static_cast<float>(i),
                    out = std::sqrt((static_cast<float>(i) + 0.5f) / static_cast<float>(kind.leaves));
        const Point way{out * std::cos(turn), out * std::sin(turn)},
            place = from + Point{way.x * around.x, way.y * around.y};
        const auto colour = colourAt(picture, place);
        // Where nothing is drawn or the colour doesn't fit, no leaf flies, so there may be fewer
        // than the kind allows.
        if (!colour || !isLeaf(*colour, colourful)) continue;
        auto& leaf = map.add<Sprite>("img/leaf.png");
        leaf.setZ(picture.z());
        leaf.setTint(inLight(picture.tint(), mixed(*colour, Color(), lighter)));
        // The leaf belongs to the map and not to the picture, so it isn't squashed along with it.
        // Its place therefore goes through the screen from one to the other.
        leaf.setPosition(map.toLocal(picture.toScreen(place)));
        leaf.setRotation(90 * turn);
        leaf.run(engine::rotateBy(rises + sinks, way.x < 0 ? -200.f : 200.f));
        // It rises by 9 and then sinks by those 9 and its fall: a tree's first leaf ends about 36
        // below its start. It drifts to the same side all the while, and fades during the last
        // 0.15 seconds of sinking.
        leaf.run(sequence(engine::moveBy(rises, {way.x * up, up}).eased(Ease::sineOut),
                          together(engine::moveBy(sinks, {way.x * up, -up - kind.falls * (0.7f + 0.3f * out)})
                                       .eased(Ease::sineIn),
                                   sequence(engine::wait(sinks - fades), engine::fadeOut(fades))),
                          engine::removeNode()));
    }
}

// A lamp, also by day.
void blink(Sprite& thing) {
    const auto parts = thing.children();
    // Only a thing whose first child is a sprite blinks. That child is left alone: a copy flashes
    // over it and then removes itself.
    const auto* const light = parts.empty() ? nullptr : dynamic_cast<Sprite*>(parts.front());
    if (!light) return;
    auto& flash = thing.add<Sprite>(light->image());
    flash.setPosition(light->position());
    flash.setFlipped(light->flippedX(), light->flippedY());
    flash.setZ(light->z());
    flash.run(
        sequence(engine::fadeOut(0.12), engine::fadeIn(0.06), engine::fadeOut(0.3), engine::removeNode()));
}

// A finger is wider than the post of a lamp.
bool isUnder(const Sprite& picture, Point place) {
    constexpr float beside[] = {0, -8, 8};
    return std::ranges::any_of(beside, [&](float aside) {
        const Point there = place + Point{aside, 0};
        // The cheap test of the outline comes first, then that of the drawn picture, so a finger
        // goes through the gaps.
        return picture.hit(there) && isDrawnAt(picture, there);
    });
}

bool isInHospital(Point finger) {
    const Point place = MapMgr::getInstance().getMap()->toLocal(finger);
    const TileInfo tile = Tiles::getInstance().getTileInfo(TileMgr::getInstance().positionToTile(place));
    // Locked land doesn't count as the hospital's, so its meadow still loses leaves.
    return tile.landBlock != Land::none && !tile.isLocked;
}

}  // namespace

void Stirring::add(Sprite& thing, std::string_view kind) {
    const auto* const found = std::ranges::find(kinds, kind, &Kind::name);
    // Pictures that have gone are cleared away here, so the list doesn't grow with each new map.
    std::erase_if(things_, [](const Thing& one) { return !one.picture; });
    // A thing of an unknown kind is passed over, so callers may offer whatever they place.
    if (found != std::end(kinds)) things_.push_back({thing, found});
}

bool Stirring::touch(Point finger) {
    const Thing* front = nullptr;
    for (const Thing& one : things_) {
        if (!one.picture || !one.picture->shown()) continue;
        // At the same z the one added later wins. This is asked before the costlier look at the
        // picture.
        const bool is_before = !front || one.picture->z() >= front->picture->z();
        if (is_before && isUnder(*one.picture, one.picture->toLocal(finger))) front = &one;
    }
    if (!front) return false;
    Sprite& thing = *front->picture;
    const Kind& kind = *front->kind;
    if (kind.name == ground) {
        // Whoever touches a trunk means the tree.
        constexpr Point above{0, 12}, around{16, 18};
        constexpr int colourful = 40;
        // The ground returns false even when leaves fly, so to the caller nothing was stirred.
        if (!isInHospital(finger)) loseLeaves(thing, thing.toLocal(finger) + above, around, kind, colourful);
        return false;
    }
    // Only the height changes on the way: a tree goes to 0.94, then to 1.04 and back to 1, in half
    // a second.
    thing.run(sequence(engine::scaleTo(0.08, 1, kind.low).eased(Ease::sineOut),
                       engine::scaleTo(0.16, 1, kind.high).eased(Ease::sineInOut),
                       engine::scaleTo(0.26, 1).eased(Ease::backOut)),
              stirs);
    blink(thing);
    const engine::Size size = thing.size();
    // From the upper part of the picture: in one of 100 by 200 the places lie around (50, 140), at
    // most 30 aside and 40 up or down. Any colour that is bright enough will do here.
    loseLeaves(thing, {size.width / 2, size.height * 0.7f}, {size.width * 0.3f, size.height * 0.2f}, kind, 0);
    return true;
}
