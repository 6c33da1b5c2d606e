#pragma once

#include <vector>

#include "app/map/map_view.h"
#include "app/people/player_touches.h"
#include "app/people/urgent_sign.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "hospital/hospital.h"

// The picture of one piece, where it lies.
engine::Node& addLitter(engine::Node& map, const hospital::Litter& litter);

// What lies and burns on the floor: litter, fires and clouds. As with people, only what is in view has a
// node.
class FloorPictures {
 public:
    // `urgent`: the layer of what calls for a tap.
    FloorPictures(engine::Node& map, engine::Node& urgent, const PlayerTouches& touches)
        : map_(map), urgent_(urgent), touches_(touches) {}
    ~FloorPictures();

    void follow(const hospital::Hospital& hospital, const MapView& view);

 private:
    struct Shown {
        hospital::Id id;
        engine::Handle<> node;
        engine::Handle<UrgentSign> sign;
        // The player does something about it, which goes on when it is out of view.
        engine::Registration helped;

        void leave();
    };
    // Makes and drops the pictures of one kind of things.
    template <class Thing, class Make>
    void follow(const hospital::Slots<Thing>& things, std::vector<Shown>& shown, const MapView& view,
                Make make);
    engine::Node& makeLitter(const hospital::Litter& litter);
    engine::Node& makeHazard(const hospital::Hazard& hazard);

    engine::Handle<> map_, urgent_;
    const PlayerTouches& touches_;
    std::vector<Shown> litter_, hazards_;  // by their places
};
