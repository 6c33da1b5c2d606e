#include "data/map/clinging.h"

#include <array>
#include <cstdlib>

#include "data/map/placement.h"
#include "data/map/tiles.h"

namespace {

// What it would lean against, in tiles along its sides.
int leansOn(const Tiles& ground, TileRect there) {
    int tiles = 0;
    const auto look = [&](Tile tile) {
        const TileType type = ground.getTileType(tile);
        tiles += type == TileType::none || type == TileType::room || type == TileType::door_front;
    };
    const Tile end = there.start + there.size;
    for (int x = there.start.x; x < end.x; ++x) {
        look({x, there.start.y - 1});
        look({x, end.y});
    }
    for (int y = there.start.y; y < end.y; ++y) {
        look({there.start.x - 1, y});
        look({end.x, y});
    }
    return tiles;
}

}  // namespace

Tile clingingPlace(const Tiles& ground, TileRect dropped, const std::function<bool(TileRect there)>& suits) {
    constexpr int farthest = 2;
    const bool fits = suits(dropped);
    // What counts first: the places that are left for other rooms. Then what it leans on, and a short way.
    using Worth = std::array<int, 3>;
    const RoomPlaces places(ground, ground.getLandID(dropped.start));
    const auto worthOf = [&](TileRect there) -> Worth {
        const Tile way = there.start - dropped.start;
        const int steps = std::abs(way.x) + std::abs(way.y), leans_on = leansOn(ground, there);
        // In the middle of nowhere, nobody would see why it moves.
        if (!suits(there) || (steps && !leans_on && fits)) return {-1};
        return {places.leftBeside(there), leans_on, -steps};
    };
    Tile best = dropped.start;
    Worth most = worthOf(dropped);
    for (int x = -farthest; x <= farthest; ++x) {
        for (int y = -farthest; y <= farthest; ++y) {
            const Tile start = dropped.start + Tile{x, y};
            const Worth worth = worthOf({start, dropped.size});
            if (worth <= most) continue;
            best = start;
            most = worth;
        }
    }
    return best;
}
