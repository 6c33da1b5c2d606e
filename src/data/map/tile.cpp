#include "data/map/tile.h"

#include <cmath>

#include "engine/tilemap.h"

// The map's file counts along the same two edges as the game, but y the other way round, and in points: half
// a tile's width, or its height, for each tile.
TileRect tilesOf(const engine::MapObject& object, const engine::TileMap& map) {
    const auto along_x = [&](double points) { return static_cast<int>(std::floor(points / map.tileHeight)); };
    const auto along_y = [&](double points) {
        return static_cast<int>(std::floor(2 * points / map.tileWidth));
    };
    const Tile size = {along_x(object.height), along_y(object.width)};
    return {{along_x(object.y), map.width - along_y(object.x) - size.y}, size};
}
