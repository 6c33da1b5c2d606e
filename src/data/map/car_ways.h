#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "data/map/tile.h"

namespace engine {
struct TileMap;
}

// The ways of the car park, read from the map's file: how a car drives from its parking place to the edge of
// the map and back, and how a patient walks to it. Parking places are numbered from 1.
class CarWays {
 public:
    static constexpr int places = 10;

    CarWays() = default;
    explicit CarWays(const engine::TileMap& map);

    // What is wrong with the map, a line for each finding.
    const std::vector<std::string>& faults() const { return faults_; }

    // Begins on the parking place.
    const TilePath& out(int place) const { return drives_.at(static_cast<std::size_t>(place) - 1).out; }
    // Ends on it.
    const TilePath& back(int place) const { return drives_.at(static_cast<std::size_t>(place) - 1).back; }
    // From where patients leave a land. Who stands in no land takes the way from the home land.
    const TilePath& walk(Land land, int place) const;

 private:
    struct Drive {
        TilePath out, back;
    };
    std::array<Drive, places> drives_;
    std::map<Land, std::array<TilePath, places>> walks_;
    std::vector<std::string> faults_;
};
