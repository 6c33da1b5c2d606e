#pragma once

#include <array>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "data/map/car_ways.h"
#include "data/map/tile.h"

class Tiles;
namespace engine {
struct TileMap;
}

// Where people come onto the map: a, b and c patients on foot, d by ambulance, e by coach, f and g through
// the main entrance.
enum class Spawn { a, b, c, d, e, f, g };

// The ways outside the lands: from where people come onto the map into each land, from land to land, and from
// each land to the dormitories. Every way has four lanes. The map's file draws the walkways; which of them
// make up a way stands in the tables of walkways.cpp.
class Walkways {
 public:
    using Lanes = std::array<TilePath, 4>;

    Walkways() = default;
    explicit Walkways(const engine::TileMap& map);

    // What is wrong with the map, a line for each finding. A way over something that is missing has no tiles.
    const std::vector<std::string>& faults() const { return faults_; }

    // From the edge of the map into a land. The main entrance leads into the home land, whichever is asked
    // for.
    const Lanes& fromSpawn(Spawn spawn, Land land) const;
    const Lanes& between(Land from, Land to) const;
    // Up to the door of dormitory 1, 2 or 3.
    const Lanes& toDormitory(Land land, int dormitory) const;
    const CarWays& cars() const { return cars_; }

    // Makes walkways of the tiles where the lanes meet a land, and of the crossings from one land to the
    // next: nothing can be built there.
    void keepFree(Tiles& ground) const;

 private:
    std::map<std::pair<Spawn, Land>, Lanes> from_spawn_;
    std::map<std::pair<Land, Land>, Lanes> between_;
    std::map<std::pair<Land, int>, Lanes> to_dormitory_;
    // To be kept free: the ends of all walkways, where they lie in a land, and every tile of the crossings.
    std::vector<Tile> ends_, crossings_;
    CarWays cars_;
    std::vector<std::string> faults_;
};
