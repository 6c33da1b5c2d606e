#pragma once

#include <vector>

#include "engine/geometry.h"
#include "hospital/hospital.h"

// Keeps those apart who stand close together, so that one sees every face. Whoever has found a spot stays
// there until it goes on: nobody shuffles about because others come and go.
class ElbowRoom {
 public:
    // Once a frame, before anybody asks. The map is so wide.
    void follow(const hospital::Hospital& hospital, float width);
    // How far beside this point of the map somebody stands who wants to stand there.
    engine::Point find(const hospital::Hospital& hospital, const hospital::Person& person,
                       engine::Point wanted);

    // Neither walks nor sits nor flies.
    static bool stands(const hospital::Hospital& hospital, const hospital::Person& person);

 private:
    struct Spot {
        hospital::Id who;
        Tile tile;
        engine::Point aside, place;
    };
    std::vector<Spot> spots_;
    // Where somebody is served at a desk, and where somebody serves; and right behind them, as over their
    // heads stand the bar and the number of those who wait.
    std::vector<engine::Point> kept_free_;
};
