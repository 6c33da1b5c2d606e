/*
 * Reads the walkways from the map and logs their faults.
 */
#include "app/map/path_manager.h"

#include "framework/log.h"

void PathManager::begin(const engine::TileMap& map) {
    walkways_ = Walkways(map);
    for (const std::string& fault : walkways_.faults()) logError(fault);
}
