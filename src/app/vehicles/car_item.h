#pragma once

#include <functional>
#include <string>

#include "data/map/tile.h"
#include "engine/node.h"
#include "engine/sprite.h"

// A parking place on the map, with the car that belongs there: on its place, on the road, or away, when a
// cone keeps the place free. It knows no rule: CarMgr tells it what happens.
class CarItem final : public engine::Node {
 public:
    // In the order in which the places stand behind each other.
    explicit CarItem(int z);

    // Stands on its place; 0 for an empty one.
    void showCar(int car);
    // Drives this way, which begins where it is or comes from outside the map. `arrived` is called at its
    // end.
    void drive(const TilePath& path, std::function<void()> arrived);
    // How long it will be away, as the cone shows it. Without words there is no cone.
    void showCone(const std::string& time);
    // What a passenger has left rises above it.
    void showTip(int coins);

 private:
    engine::Point placeOf(Tile tile) const;

    const int z_;
    engine::Sprite& car_;
    engine::Sprite& cone_;
    engine::Label& time_;
};
