#pragma once

#include <vector>

#include "engine/geometry.h"
#include "hospital/hospital.h"

// Keeps those apart who stand close together, so that one sees every face. Whoever has found a spot keeps it
// for as long as it does: nobody shuffles about because others come and go, and a line closes up.
class ElbowRoom {
 public:
    // Once a frame, before anybody asks. The map is so wide.
    void follow(const hospital::Hospital& hospital, float width);
    // Where somebody stands on the map, or is about to; null for all others.
    const engine::Point* find(hospital::Id person) const;

 private:
    struct Spot {
        hospital::Id who;
        Tile tile;  // where it belongs
        engine::Point place;
        bool is_near = false;  // and goes straight there
    };

    void settle(const hospital::Hospital& hospital, const hospital::Person& person, float width);
    // Finds the others around this point, for the two below.
    void lookRound(engine::Point wanted, hospital::Id who);
    float roomAt(engine::Point place) const;
    engine::Point search(const hospital::Hospital& hospital, const hospital::Person& person, Tile tile,
                         engine::Point wanted) const;

    std::vector<Spot> spots_;  // by the person's place
    // Where somebody is served at a desk, and where somebody serves; and right behind them, as over their
    // heads stand the bar and the number of those who wait.
    std::vector<engine::Point> kept_free_;
    std::vector<engine::Point> others_;
    int times_taken_ = 0;
};

// How far from the middle of its tile somebody walks: two who share one are still seen. A line is straight.
engine::Point strayOf(const hospital::Person& person);
