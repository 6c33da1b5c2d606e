#pragma once

#include <map>
#include <vector>

#include "data/map/plots.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// Where a hall is still empty, the rooms to come are painted on its floor, each where it will be offered,
// with flags around the next one and some of the builders' things beside them. While the player holds a room,
// every good place for it has its sign, and a tap takes it there.
class FloorPlans : public SessionModule<FloorPlans> {
 public:
    void begin();

    // Where a room of this type belongs, the best place first.
    static std::vector<Tile> placesFor(int room_type);

 private:
    void look();

    struct OnFloor {
        int room_type = 0;
        bool invites = false;
        engine::Handle<> plan, things, flags;
    };
    std::map<Tile, OnFloor> floor_;
    engine::Registration looking_;
};
