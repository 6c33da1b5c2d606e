#include "app/map/place_check.h"

#include "app/map/tile_mgr.h"
#include "data/map/placement.h"

bool PlaceCheck::isBlocked(engine::Point position, Tile size) {
    const TileMgr& map = TileMgr::getInstance();
    // Half a tile up is the middle of its first tile.
    const Tile start = map.positionToTile(position + engine::Point{0, map.getTileSize().height / 2});
    return ::isBlocked(Tiles::getInstance(), {start, size});
}
