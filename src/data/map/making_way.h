// A room finds no place, though there would be one if others stood a little closer: these make way for it.
// What stands between them goes aside as well.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "data/map/tile.h"

class Tiles;

// A room, or a piece of furniture: that has no type.
struct StandingRoom {
    int type = 0;
    TileRect footprint;
    Side door = Side::none;
    bool can_be_stored = false;

    bool isFurniture() const { return type == 0; }
};
// Takes its ground and what it keeps free before its door, or gives both back.
void stand(Tiles& ground, const StandingRoom& room);
void leave(Tiles& ground, const StandingRoom& room);

struct MakesWay {
    std::size_t room;  // its place in the list
    Tile start;
    Side door;
    bool is_stored = false;  // it finds no other place, and goes into the warehouse
};
// The smallest change after which a room of this type finds a place that can be offered: furniture goes
// aside, and if that isn't enough, one of these rooms moves or turns, or two of them. Each could be moved
// there by hand, in this order. Only then furniture goes into the warehouse. Nothing when that doesn't help.
std::vector<MakesWay> whoMakesWay(Tiles ground, std::span<const StandingRoom> rooms, int type, Tile size);
// The furniture that has to go aside so that the room can stand on one of these places. Nothing when it isn't
// furniture that stands there.
std::vector<MakesWay> furnitureOn(Tiles ground, std::span<const StandingRoom> rooms, int type,
                                  std::span<const TileRect> places);
