#include "app/map/place_func.h"

#include "app/map/tile_mgr.h"
#include "data/map/placement.h"

bool PlaceFunc::IfCanPlaced(engine::Point position, Tile size) {
    const TileMgr& map = TileMgr::getInstance();
    // Half a tile up is the middle of its first tile.
    const Tile start = map.PosToTile(position + engine::Point{0, map.GetTileSize().height / 2});
    return isBlocked(tiles::getInstance(), {start, size});
}
