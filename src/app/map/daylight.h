#pragma once

#include <string>
#include <utility>
#include <vector>

#include "data/map/tile.h"
#include "engine/geometry.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// The light by the hour: the sky's on all that is outdoors, that in the halls, and how bright the lamps are,
// up to 1.
struct Sky {
    engine::Color outdoors, halls;
    float lamps = 0;

    // From 0 to 24.
    static Sky at(double hour);
};

// The light of the hour, where the player is. The ground and what stands on it wear the colour of the sky, a
// little deeper than the halls at any time: so one sees the hospital first. In the evening lamps and windows
// come on, the halls are lamplit, and light falls out of them.
class Daylight : public SessionModule<Daylight> {
 public:
    // Before anything is set up on the ground.
    void begin();
    // There the ground is painted so.
    void setAlwaysNight(bool always_night);

    // This thing stands outdoors.
    void fallsOn(engine::Node& thing);
    // A light with its middle at that place of a thing, and one on the ground.
    engine::Node& shines(engine::Node& thing, const std::string& light, engine::Point place);
    void shinesBelow(const std::string& light, engine::Point place) { shines(*ground_, light, place); }
    // The lamps are on.
    bool isDark() const { return sky_.lamps > 0.5f; }

 private:
    void look();
    void show(engine::Node& light) const;
    void openHalls();
    void lightWalls(engine::Node& hall, const TileRect& floor);

    bool always_night_ = false;
    Sky sky_;
    engine::Color outdoors_wear_;
    engine::Handle<> ground_;
    std::vector<engine::Handle<>> outdoors_, lights_;
    std::vector<std::pair<Land, engine::Handle<>>> halls_;
    engine::Registration opening_;
};
