#include "data/map/placement.h"

#include <algorithm>
#include <array>
#include <span>
#include <vector>

#include "data/map/plots.h"
#include "data/map/tiles.h"

namespace {

constexpr Tile large_room{10, 10};

// Clockwise, beginning with growing x.
constexpr std::array<Tile, 4> directions = {{{1, 0}, {0, -1}, {-1, 0}, {0, 1}}};
constexpr int clockwise = 1, anticlockwise = 3;

// A tile right outside a footprint, with the directions to its two neighbours around it.
struct Stop {
    Tile tile;
    int on, back;
};

// All of them, clockwise from the left corner.
std::vector<Stop> around(TileRect footprint) {
    std::vector<Stop> stops;
    stops.reserve(2 * (footprint.size.x + footprint.size.y) + 4);
    Tile tile = footprint.start + Tile{-1, footprint.size.y};
    for (int side = 0; side < 4; ++side) {
        const int length = side % 2 ? footprint.size.y : footprint.size.x;
        for (int i = 0; i <= length; ++i) {
            // Back from a corner means along the side before.
            stops.push_back({tile, side, (side + (i ? 2 : 1)) % 4});
            tile = tile + directions[side];
        }
    }
    return stops;
}

enum class Walk { met_all, went_round, left_the_floor };

// Walks round the footprint and everything that stands against it, as one does in the dark, with a hand on
// the wall, and meets the stops in their order. What it met is dropped from `stops`.
Walk walkRound(const Tiles& ground, TileRect footprint, Tile start, int heading, int turn,
               std::span<const Stop>& stops) {
    Tile tile = start;
    int way = heading;
    do {
        const Stop& next = turn == clockwise ? stops.front() : stops.back();
        if (tile == next.tile) stops = stops.subspan(turn == clockwise ? 1 : 0, stops.size() - 1);
        if (stops.empty()) return Walk::met_all;

        const Tile ahead = tile + directions[way];
        const TileType type = ground.getTileType(ahead);
        if (!footprint.contains(ahead) && type == TileType::none) return Walk::left_the_floor;
        if (footprint.contains(ahead) || !isWalkable(type)) {
            way = (way + 4 - turn) % 4;
        } else {
            tile = ahead;
            way = (way + turn) % 4;
        }
    } while (tile != start || way != heading);
    return Walk::went_round;
}

// Whether everybody who stands beside the footprint could still reach the others. Where the floor ends on the
// way round, the rest is looked for from the other side.
bool staysConnected(const Tiles& ground, TileRect footprint) {
    auto all = around(footprint);
    std::erase_if(all, [&](const Stop& stop) { return !isWalkable(ground.getTileType(stop.tile)); });
    if (all.size() < 2) return true;
    const Stop start = all.front();
    std::span<const Stop> stops = all;
    const Walk first = walkRound(ground, footprint, start.tile, start.on, clockwise, stops);
    if (first != Walk::left_the_floor) return first == Walk::met_all;
    return walkRound(ground, footprint, start.tile, start.back, anticlockwise, stops) == Walk::met_all;
}

// Litter gives way to whatever is put there.
bool isBare(const Tiles& ground, Tile tile) {
    const TileType type = ground.getTileType(tile);
    return type == TileType::floor || type == TileType::litter;
}

bool isFree(const Tiles& ground, Tile tile) {
    return isBare(ground, tile) && !ground.isLandLocked(tile);
}

bool isWall(const Tiles& ground, Tile tile) {
    const TileType type = ground.getTileType(tile);
    return type == TileType::none || type == TileType::room || behind_sign.contains(tile);
}

// From a tile at a wall, away from it.
bool hasWayBefore(const Tiles& ground, Tile tile, Tile out) {
    constexpr int wide = 3;
    for (int step = 0; step < wide; ++step) {
        tile = tile + out;
        if (!isWalkable(ground.getTileType(tile)) || behind_sign.contains(tile)) return false;
    }
    return true;
}

// Up to a corner, or as far as whoever sits there would be in the way.
bool isClearBeside(const Tiles& ground, Tile tile, Tile along, Tile out) {
    constexpr int far = 2;
    for (int step = 1; step <= far; ++step) {
        tile = tile + along;
        if (isWall(ground, tile)) return true;
        if ((step == 1 && !isWall(ground, tile - out)) || !hasWayBefore(ground, tile, out)) return false;
    }
    return true;
}

// Whether all that is behind the thing is wall, and all else around it is free.
bool leansOn(const Tiles& ground, TileRect thing, Tile out) {
    const Tile along{out.y, out.x}, back{-out.y, -out.x};
    for (const Tile tile : thing) {
        if (!thing.contains(tile - out) && !isWall(ground, tile - out)) return false;
        if (!thing.contains(tile + out) && !hasWayBefore(ground, tile, out)) return false;
        for (const Tile way : {along, back}) {
            if (!thing.contains(tile + way) && !isClearBeside(ground, tile, way, out)) return false;
        }
    }
    return true;
}

}  // namespace

bool isFloor(const Tiles& ground, TileRect area) {
    for (const Tile tile : area) {
        if (ground.getTileType(tile) != TileType::floor) return false;
    }
    return true;
}

std::vector<Tile> takenTiles(const Tiles& ground, TileRect area) {
    std::vector<Tile> taken;
    for (const Tile tile : area) {
        if (!isFree(ground, tile)) taken.push_back(tile);
    }
    return taken;
}

bool isBlocked(const Tiles& ground, TileRect footprint) {
    for (const Tile tile : footprint) {
        if (!isFree(ground, tile)) return true;
    }
    return !staysConnected(ground, footprint);
}

bool hides(TileRect room, TileRect thing) {
    for (const Tile tile : thing) {
        for (int before = 1; before <= hidden_by_walls; ++before) {
            if (room.contains(tile - Tile{before, before})) return true;
        }
    }
    return false;
}

bool isHidden(const Tiles& ground, TileRect footprint) {
    for (const Tile tile : footprint) {
        for (int before = 1; before <= hidden_by_walls; ++before) {
            if (ground.getTileType(tile - Tile{before, before}) == TileType::room) return true;
        }
    }
    return false;
}

bool standsAside(const Tiles& ground, TileRect thing) {
    if (overlap(thing, behind_sign)) return false;
    for (const Tile tile : widened(thing, free_around_doors)) {
        if (ground.getTileType(tile) == TileType::door_front) return false;
    }
    return std::ranges::any_of(directions, [&](Tile out) { return leansOn(ground, thing, out); });
}

RoomPlaces::RoomPlaces(const Tiles& ground, Land land) {
    const auto isOpen = [&](TileRect place) {
        for (const Tile tile : place) {
            if (!isBare(ground, tile) || ground.getLandID(tile) != land) return false;
        }
        return true;
    };
    for (const Tile start : ground.area()) {
        if (isOpen({start, large_room})) starts_.push_back(start);
    }
}

int RoomPlaces::leftBeside(TileRect taken) const {
    const auto isBeside = [](TileRect one, TileRect other) {
        const Tile way = other.start - one.start;
        return way.x > one.size.x || way.y > one.size.y || -way.x > other.size.x || -way.y > other.size.y;
    };
    std::vector<TileRect> rooms{taken};
    for (const Tile start : starts_) {
        const TileRect place{start, large_room};
        if (std::ranges::all_of(rooms, [&](TileRect room) { return isBeside(room, place); }))
            rooms.push_back(place);
    }
    return static_cast<int>(rooms.size()) - 1;
}

bool isReachable(const Tiles& ground, TileRect footprint) {
    return std::ranges::any_of(around(footprint), [&](const Stop& stop) {
        const bool corner = stop.on == (stop.back + 3) % 4;
        return !corner && isWalkable(ground.getTileType(stop.tile));
    });
}
