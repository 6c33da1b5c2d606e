/*
 * Builds the grid of tiles from a tile map. The size comes first, since the lands, the blocks cut
 * out of them and at last the walkways are all written into that same grid. An area that isn't
 * there is logged and passed over.
 */
#include "data/map/ground.h"

#include <string>

#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/rooms.h"
#include "engine/files.h"
#include "engine/tilemap.h"
#include "framework/log.h"

const engine::MapGroup& neededGroup(const engine::TileMap& map, std::string_view name) {
    // Static, because the caller gets a reference that must outlive this call.
    static const engine::MapGroup empty;
    if (const engine::MapGroup* group = map.group(name)) return *group;
    logError("the map has no group \"" + std::string(name) + "\"");
    return empty;
}

void layGround(Tiles& ground, const engine::TileMap& map) {
    ground.layTiles({map.width, map.height});
    const engine::MapGroup& lands = neededGroup(map, "land");
    for (const LandRow& land : LandRow::all()) {
        for (const std::string_view name : land.land) {
            if (const engine::MapObject* area = lands.find(name)) {
                ground.initLandInfo(Land{land.id}, tilesOf(*area, map));
            } else if (!lands.objects.empty()) {
                logError("land " + std::to_string(land.id) + " has no area \"" + std::string(name) +
                         "\" on the map");
            }
        }
    }
    for (const engine::MapObject& area : neededGroup(map, "block").objects)
        ground.initTrimLand(tilesOf(area, map));
    Walkways(map).keepFree(ground);
}

Tiles readGround(const std::filesystem::path& resources) {
    const auto file = resources / "map/main.tmx";
    Tiles ground;
    // A file that can't be read counts as empty text. If no map comes of it, the ground goes back
    // as it was constructed.
    if (const auto map = engine::readTileMap(engine::readFile(file).value_or(""), file.string()))
        layGround(ground, *map);
    return ground;
}
