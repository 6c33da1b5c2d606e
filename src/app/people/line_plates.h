#pragma once

#include <cstddef>
#include <vector>

#include "app/map/map_view.h"
#include "engine/node.h"
#include "engine/sprite.h"
#include "hospital/hospital.h"

// A small plate at the door of each room, or on a desk, where several wait, in the room's colour and with its
// sign: it says how many. From afar it is as large, and only where many wait.
class LinePlates {
 public:
    explicit LinePlates(engine::Node& map) : map_(map) {}
    ~LinePlates();

    // Once a frame.
    void follow(const hospital::Hospital& hospital, const MapView& view);

 private:
    struct Plate {
        engine::Handle<engine::Sprite> node;
        std::size_t shows = 0;
        int stands = -1;  // at which of the places around the door
    };

    engine::Handle<> map_;
    std::vector<Plate> plates_;  // by the room's place
};
