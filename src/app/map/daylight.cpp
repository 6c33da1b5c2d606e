/*
 * Reads the light of the hour from a table of moments and puts it on the map. Setting up adds a
 * tinted layer over the ground and further layers for the lights that lie on it; from then on a
 * timer reads the clock every few seconds. One shared sky comes out of that: its hall colour
 * lights the whole map, things registered as outdoors are tinted by the difference, and lights
 * fade with the lamps. The setup has to run before things register, as it starts their lists anew.
 */
#include "app/map/daylight.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <iterator>
#include <string>
#include <string_view>

#include "app/map/first_land.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/map/tile_mgr.h"
#include "data/local_time.h"
#include "data/map/ground.h"
#include "data/map/tile.h"
#include "data/rooms.h"
#include "engine/canvas.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/tilemap.h"

using engine::Point;

namespace {

// Lays the colour of the sky over the ground, but for the floors of the hospital.
class SkyOverGround final : public engine::Node {
 public:
    explicit SkyOverGround(engine::Size size) {
        setSize(size);
        setAnchor({0, 0});
    }

    // The corners go once around the floor and become map points by the width of this node, which
    // is as large as the map. With an edge of 0.3, a floor of 4 by 6 tiles covers 4.6 by 6.6.
    void addFloor(const TileRect& floor, double edge) {
        const double left = floor.start.x - edge, right = floor.start.x + floor.size.x + edge,
                     low = floor.start.y - edge, high = floor.start.y + floor.size.y + edge;
        const float wide = size().width;
        floors_.push_back({onMap(left, low, wide), onMap(right, low, wide), onMap(right, high, wide),
                           onMap(left, high, wide)});
    }

    void draw(engine::Canvas& canvas, const engine::Transform& world, float) const override {
        if (tint() != engine::Color{})
            canvas.tint(world, {0, 0, size().width, size().height}, floors_, tint());
    }

 private:
    std::vector<std::array<Point, 4>> floors_;
};

// What a thing has to wear to look like this in that light.
engine::Color seenIn(engine::Color light, engine::Color wanted) {
    // Divides the wanted colour by the light, taking it that the two are multiplied on the screen.
    // By night, lamplight of 255, 240, 216 and a sky of 146, 170, 228 give 146, 180 and 269, which
    // is cut to 255, so blue comes out no brighter than the lamplight's 216. The 1 keeps a light
    // without that colour from dividing by zero.
    const auto worn = [](int lit, int seen) {
        return static_cast<std::uint8_t>(std::min(255, 255 * seen / std::max(1, lit)));
    };
    return {worn(light.r, wanted.r), worn(light.g, wanted.g), worn(light.b, wanted.b)};
}

}  // namespace

Sky Sky::at(double hour) {
    struct Moment {
        double hour;
        Sky sky;
    };
    constexpr engine::Color lamplight{255, 240, 216};
    constexpr Sky noon{{240, 238, 244}, {}, 0}, night{{146, 170, 228}, lamplight, 1};
    static constexpr Moment day[] = {{0, night},
                                     {5, night},
                                     {6.25, {{206, 196, 222}, lamplight, 0.5f}},
                                     {7, {{244, 230, 224}, {}, 0}},
                                     {10, noon},
                                     {14, noon},
                                     {16.5, {{246, 230, 208}, {}, 0}},
                                     {18, {{240, 212, 196}, lamplight, 0.25f}},
                                     {19, {{206, 190, 222}, lamplight, 0.9f}},
                                     {20, {{154, 176, 228}, lamplight, 1}},
                                     {22, night},
                                     {24, night}};
    // The search leaves out the first and the last moment, so there is a row before the one found,
    // and the one found exists: hour 24 gives the last row, after that of 22. An hour that equals
    // a moment begins the stretch after it.
    const auto* const next = std::ranges::upper_bound(std::begin(day) + 1, std::end(day) - 1, hour, {},
                                                      [](const Moment& moment) { return moment.hour; });
    const auto& [from, before] = next[-1];
    const auto& [to, after] = *next;
    // At 18:30 half the way from 18 to 19 has passed, and the lamps are at 0.25 + 0.65 * 0.5 =
    // 0.575, already enough for isDark().
    const auto passed = static_cast<float>((hour - from) / (to - from));
    return {mixed(before.outdoors, after.outdoors, passed), mixed(before.halls, after.halls, passed),
            before.lamps + (after.lamps - before.lamps) * passed};
}

void Daylight::begin() {
    const engine::TileMap& plan = MapMgr::getInstance().plan();
    engine::Node& map = *MapMgr::getInstance().getMap();
    auto& sky = map.add<SkyOverGround>(map.size());
    sky.setZ(on_the_ground::lies);
    // A new list with the sky layer alone: what fallsOn() had added before is forgotten.
    outdoors_ = {sky};
    lights_.clear();
    halls_.clear();
    const auto layer = [&]() -> engine::Node& {
        auto& lights = map.add<engine::Node>();
        lights.setAnchor({0, 0});
        lights.setZ(on_the_ground::lies);
        return lights;
    };
    ground_ = layer();
    // Locked lands get their layer too, so that openHalls() has merely to show it later.
    for (const LandRow& land : LandRow::all()) {
        engine::Node& hall = layer();
        halls_.emplace_back(Land{land.id}, hall);
        if (Land{land.id} == Land::home) shines(hall, "lit/gate.png", first_gate);
        for (const std::string_view name : land.land) {
            const engine::MapObject* const area = neededGroup(plan, "land").find(name);
            if (!area) continue;
            // With the step that the house stands on.
            constexpr double step = 0.3;
            sky.addFloor(tilesOf(*area, plan), step);
            lightWalls(hall, tilesOf(*area, plan));
        }
    }
    // What is cut out of them is a lawn.
    for (const engine::MapObject& area : neededGroup(plan, "block").objects)
        sky.addFloor(tilesOf(area, plan), 0);
    opening_ = TileMgr::getInstance().plotLocksChanged.listen([this] { openHalls(); });
    // The signal tells of later changes; the locks as they are now have to be applied here.
    openHalls();
    constexpr double look_every = 5;
    map.every(look_every, [this] { look(); });
    // The lights made above still show the sky of an earlier look, and the new sky layer has no
    // tint yet.
    look();
}

// What falls out of a hall lies before its two near walls.
void Daylight::lightWalls(engine::Node& hall, const TileRect& floor) {
    // In tiles, from the floor to the foot of its step; in points, from there to the corner of the pictures,
    // as in res/art/evening.py.
    constexpr double foot = 0.8;
    constexpr Point beyond{12, -58};
    const Point corner =
        onMap(floor.start.x - foot, floor.start.y - foot, MapMgr::getInstance().getMap()->size().width);
    // One picture serves both walls, mirrored for the right one, and is chosen by the length of
    // the wall: a floor of 4 by 6 tiles takes wall_6 on the left and wall_4 on the right. Each
    // reaches 12 points past the corner, so the two overlap there.
    for (const bool right : {false, true}) {
        const int tiles = right ? floor.size.x : floor.size.y;
        const Point end{right ? -beyond.x : beyond.x, beyond.y};
        engine::Node& light = shines(hall, "lit/wall_" + std::to_string(tiles) + ".png", corner + end);
        light.setAnchor({right ? 0.f : 1.f, 0});
        light.setFlipped(right);
    }
}

void Daylight::openHalls() {
    const std::vector<Land>& open = TileMgr::getInstance().getUnlockedLands();
    // Hiding the layer hides the lights in it, whatever show() sets on them, so a locked land
    // stays dark in the evening.
    for (const auto& [land, hall] : halls_) {
        if (hall) hall->setVisible(std::ranges::count(open, land) > 0);
    }
}

void Daylight::setAlwaysNight(bool always_night) {
    always_night_ = always_night;
    look();
}

void Daylight::look() {
    const std::tm now = localTime(static_cast<std::int64_t>(engine::clock().date()));
    sky_ = Sky::at(now.tm_hour + now.tm_min / 60.0 + now.tm_sec / 3600.0);
    // The lamps are full on, but both colours stay at their default: a ground that is painted dark
    // needs no sky laid over it.
    if (always_night_) sky_ = {.lamps = 1};
    // The lamps of the halls light all of the map, as everybody walks in and out: what stands outdoors wears
    // the rest.
    if (engine::Node* const map = MapMgr::getInstance().getMap()) map->setLight(sky_.halls);
    outdoors_wear_ = seenIn(sky_.halls, sky_.outdoors);
    // A handle is empty once its thing is gone, and the loops below use them without asking.
    std::erase_if(outdoors_, [](const auto& thing) { return !thing; });
    std::erase_if(lights_, [](const auto& light) { return !light; });
    for (const auto& thing : outdoors_) thing->setTint(outdoors_wear_);
    for (const auto& light : lights_) show(*light);
}

void Daylight::show(engine::Node& light) const {
    light.setVisible(sky_.lamps > 0);
    light.setOpacity(255 * sky_.lamps);
}

// Wears the colour of the last look at once, instead of standing out until the next one.
void Daylight::fallsOn(engine::Node& thing) {
    outdoors_.emplace_back(thing);
    thing.setTint(outdoors_wear_);
}

// The light becomes a child of the thing, so the place counts in the thing's own coordinates. It
// is shown at the present strength right away, and the caller may still change its anchor, as
// lightWalls() does.
engine::Node& Daylight::shines(engine::Node& thing, const std::string& light, Point place) {
    auto& shine = thing.add<engine::Sprite>(light);
    shine.setPosition(place);
    lights_.emplace_back(shine);
    show(shine);
    return shine;
}
