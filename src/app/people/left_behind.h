#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/records.h"
#include "hospital/hospital.h"

// What goes on in the own hospital while the player visits another one, or connects again: fires burn, clouds
// hang in the air, and infected rooms stay shut, for as long as they would have anyway.
class LeftBehind {
 public:
    static constexpr Reset reset = Reset::game;

    void remember(const hospital::Hospital& hospital);
    // What isn't over by now. Rescues and the ruins of a quake have records of their own.
    void bringBack(hospital::Hospital& hospital);

 private:
    struct Infected {
        std::string id;
        int seconds;
    };
    struct Burning {
        hospital::Hazard::Kind kind;
        Tile tile;
        int seconds;
    };
    std::vector<Infected> infected_;
    std::vector<Burning> hazards_;
    std::int64_t since_ = 0;
};
