#include "app/map/path_manager.h"

#include <string>

#include "engine/random.h"
#include "framework/log.h"

namespace {

std::string place(Tile tile) {
    return std::to_string(tile.x) + " y: " + std::to_string(tile.y);
}

}  // namespace

void PathManager::Init(const engine::TileMap& map, engine::Random& random) {
    random_ = &random;
    walkways_ = Walkways(map);
    for (const std::string& fault : walkways_.faults()) logError(fault);
}

std::optional<TilePath> PathManager::FindPath(Tile from, Tile to) {
    const Land start = tiles_.getLandID(from), target = tiles_.getLandID(to);
    if (start == Land::none || target == Land::none) {
        const std::string who = target != Land::none ? " FromID" : start != Land::none ? " ToID" : "";
        logError("ERROR:" + who + "   PathManager:FindPath() wrong parameters start x: " + place(from) +
                 "  end x: " + place(to));
        return std::nullopt;
    }
    // Only the ways between lands have lanes to choose from.
    return findWay(tiles_, walkways_, from, to, start == target ? 0 : drawLane());
}

std::optional<TilePath> PathManager::FindPath(Tile from, Tile to, const RoomTemplate::Tiles& room) {
    return room_search_.FindPath(from, to, room);
}

std::optional<TilePath> PathManager::PatientLeave(Tile from) {
    const auto exit = static_cast<Spawn>(random_->between(0, 2));
    return joinLane(tiles_, from, backwards(GetPathBornToLand(exit, tiles_.getLandID(from))));
}

std::optional<TilePath> PathManager::staffRelax(Tile from, int dormitory) {
    const Land land = tiles_.getLandID(from);
    if (land == Land::none) return std::nullopt;
    return joinLane(tiles_, from, getPathLandToDorm(land, dormitory));
}

TilePath PathManager::GetPathBornToLand(Spawn spawn, Land land) {
    const Walkways::Lanes& lanes = walkways_.fromSpawn(spawn, land);
    return lanes[spawn == Spawn::g ? 1 : drawLane()];
}

TilePath PathManager::getPathLandToDorm(Land land, int dormitory) {
    const TilePath& lane = walkways_.toDormitory(land, dormitory)[drawLane()];
    if (lane.empty()) {
        const char* what = dormitory < 1 || dormitory > 3 ? "dorm" : "land";
        logError("invalid " + std::string(what) + " to getPathLandToDorm(" +
                 std::to_string(static_cast<int>(land)) + ", " + std::to_string(dormitory) + ")");
    }
    return lane;
}

TilePath PathManager::getPathDormToLand(Land land, int dormitory) {
    return backwards(getPathLandToDorm(land, dormitory));
}

TilePath PathManager::GetLandGate(Land land) const {
    return gateOf(walkways_, land);
}

int PathManager::drawLane() {
    return random_->between(0, 3);
}
