#pragma once

#include "engine/node.h"
#include "hospital/hospital.h"

// Where somebody is going: a line over the map for two seconds. The player has tapped it and wants to know.
class WayLine {
 public:
    explicit WayLine(engine::Node& map) : map_(map) {}
    ~WayLine();

    // Takes the place of the last one. Nothing for somebody who only strolls, or is inside a room.
    void show(const hospital::Person& person);

 private:
    engine::Handle<> map_, line_;
};
