// The words in which the whole game speaks of the hospital's ground.
#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <vector>

namespace engine {
struct MapObject;
struct TileMap;
}  // namespace engine

// A field of the map's grid, or how many fields something covers each way. Tile (0, 0) is the lowest corner
// of the map, x runs to the upper right and y to the upper left. A room counts its own floor in the same way.
struct Tile {
    int x = 0, y = 0;

    friend Tile operator+(Tile one, Tile other) { return {one.x + other.x, one.y + other.y}; }
    friend Tile operator-(Tile one, Tile other) { return {one.x - other.x, one.y - other.y}; }
    friend auto operator<=>(const Tile& one, const Tile& other) = default;
};

// The tiles from `start` on, as many each way as `size` says:
//
//     for (const Tile tile : footprint) ...
struct TileRect {
    Tile start, size;

    bool contains(Tile tile) const {
        return tile.x >= start.x && tile.y >= start.y && tile.x < start.x + size.x &&
               tile.y < start.y + size.y;
    }
    friend bool operator==(const TileRect& one, const TileRect& other) = default;

    struct Iterator {
        Tile tile;
        int left, right;

        Tile operator*() const { return tile; }
        Iterator& operator++() {
            if (++tile.x == right) tile = {left, tile.y + 1};
            return *this;
        }
        friend bool operator==(const Iterator& one, const Iterator& other) = default;
    };
    Iterator begin() const { return {start, start.x, start.x + size.x}; }
    Iterator end() const {
        const bool empty = size.x <= 0 || size.y <= 0;
        return {empty ? start : Tile{start.x, start.y + size.y}, start.x, start.x + size.x};
    }
};

inline bool overlap(const TileRect& one, const TileRect& other) {
    return one.start.x < other.start.x + other.size.x && other.start.x < one.start.x + one.size.x &&
           one.start.y < other.start.y + other.size.y && other.start.y < one.start.y + one.size.y;
}

// The tiles that an object of a map covers: the hospital's map and the templates of rooms count alike.
TileRect tilesOf(const engine::MapObject& object, const engine::TileMap& map);

// A way to walk, the tile to go to next in front.
using TilePath = std::vector<Tile>;

// The sides of a building, by the letters under which they travel: the front looks to the lower left of the
// screen, right to the lower right, left to the upper left, the back to the upper right.
enum class Side : char { none = 0, front = 'f', right = 'r', left = 'l', back = 'b' };

// What is on a tile.
enum class TileType : std::uint8_t {
    none = 0,  // no floor
    floor = 1,
    room = 3,
    device = 5,
    walkway = 7,     // kept free: here people come into a land
    door_front = 9,  // kept free by the room behind the door
    litter = 11,
};

// Whether people can walk over it.
constexpr bool isWalkable(TileType type) {
    return type == TileType::floor || type == TileType::walkway || type == TileType::door_front ||
           type == TileType::litter;
}

// The same, but for the ways into a land: whatever stands there is in the way.
constexpr bool isOpenFloor(TileType type) {
    return isWalkable(type) && type != TileType::walkway;
}

// A part of the ground that is unlocked as a whole. Its number is its id in the table of lands.
enum class Land { none = 0, home = 90 };

// The home land is open from the start; the others in the order of their numbers.
inline constexpr std::array every_land = {Land::home, Land{91}, Land{92}, Land{93}, Land{94}, Land{95}};
