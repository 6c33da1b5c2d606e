#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// An object of a map. Its rectangle is in the map's own points, a tile height for each tile in both
// directions; y counts from the map's lowest row upwards to the object's lower edge.
struct MapObject {
    std::string name, type;
    double x = 0, y = 0, width = 0, height = 0;
    std::map<std::string, std::string> properties;
};

struct MapGroup {
    std::string name;
    // In the order of the file.
    std::vector<MapObject> objects;

    // The first of that name, or null.
    const MapObject* find(std::string_view name) const;
};

// What the game reads of a tile map (TMX): sizes and objects. Tile layers are left out.
struct TileMap {
    // In tiles, and of a tile in points.
    int width = 0, height = 0, tileWidth = 0, tileHeight = 0;
    std::vector<MapGroup> groups;

    // The first of that name, or null.
    const MapGroup* group(std::string_view name) const;
};

// Nothing when it is no whole map; a line in the log says what is wrong with `file`.
std::optional<TileMap> readTileMap(std::string_view text, const std::string& file);

}  // namespace engine
