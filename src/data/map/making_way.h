// A room finds no place, though there would be one if others stood a little closer: these make way for it.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "data/map/tile.h"

class Tiles;

struct StandingRoom {
    int type = 0;
    TileRect footprint;
    Side door = Side::none;
};
// Takes its ground and what it keeps free before its door, or gives both back.
void stand(Tiles& ground, const StandingRoom& room);
void leave(Tiles& ground, const StandingRoom& room);

struct MakesWay {
    std::size_t room;  // its place in the list
    Tile start;
    Side door;
};
// The smallest change after which a room of this type finds a place that can be offered: one of these rooms
// moves or turns, or two of them, one after the other. Each could be moved there by hand. Nothing when that
// doesn't help.
std::vector<MakesWay> whoMakesWay(Tiles ground, std::span<const StandingRoom> rooms, int type, Tile size);
