#include "app/map/path_manager.h"

#include <algorithm>
#include <string>

#include "engine/random.h"
#include "framework/log.h"
#include "framework/pending.h"

namespace {

std::string place(Tile tile) {
    return std::to_string(tile.x) + " y: " + std::to_string(tile.y);
}

TilePath backwards(TilePath path) {
    std::ranges::reverse(path);
    return path;
}

}  // namespace

void PathManager::Init(const engine::TileMap& map, engine::Random& random) {
    random_ = &random;
    walkways_ = Walkways(map);
    for (const std::string& fault : walkways_.faults()) logError(fault);
    pending("CarMgr::loadPath");
}

std::optional<TilePath> PathManager::FindPath(Tile from, Tile to) {
    const Land start = tiles_.getLandID(from), target = tiles_.getLandID(to);
    if (start == Land::none || target == Land::none) {
        const std::string who = target != Land::none ? " FromID" : start != Land::none ? " ToID" : "";
        logError("ERROR:" + who + "   PathManager:FindPath() wrong parameters start x: " + place(from) +
                 "  end x: " + place(to));
        return std::nullopt;
    }
    if (start == target) return tiles_.findPath(from, to);

    const TilePath& lane = draw(walkways_.between(start, target));
    auto path = joinLane(from, lane);
    const auto rest = path ? tiles_.findPath(lane.back(), to) : std::nullopt;
    if (!rest) return std::nullopt;
    path->insert(path->end(), rest->begin(), rest->end());
    return path;
}

std::optional<TilePath> PathManager::FindPath(Tile from, Tile to, const RoomTemplate::Tiles& room) {
    return room_search_.FindPath(from, to, room);
}

std::optional<TilePath> PathManager::PatientLeave(Tile from) {
    const auto exit = static_cast<Spawn>(random_->between(0, 2));
    return joinLane(from, backwards(GetPathBornToLand(exit, tiles_.getLandID(from))));
}

std::optional<TilePath> PathManager::staffRelax(Tile from, int dormitory) {
    const Land land = tiles_.getLandID(from);
    if (land == Land::none) return std::nullopt;
    return joinLane(from, getPathLandToDorm(land, dormitory));
}

TilePath PathManager::GetPathBornToLand(Spawn spawn, Land land) {
    const Walkways::Lanes& lanes = walkways_.fromSpawn(spawn, land);
    return spawn == Spawn::g ? lanes[1] : draw(lanes);
}

TilePath PathManager::getPathLandToDorm(Land land, int dormitory) {
    const TilePath& lane = draw(walkways_.toDormitory(land, dormitory));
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
    TilePath gate;
    for (const TilePath& lane : walkways_.fromSpawn(Spawn::a, land)) {
        if (!lane.empty()) gate.push_back(lane.back());
    }
    return gate;
}

const TilePath& PathManager::draw(const Walkways::Lanes& lanes) {
    return lanes[static_cast<std::size_t>(random_->between(0, 3))];
}

// First to where the lane begins, then along it.
std::optional<TilePath> PathManager::joinLane(Tile from, const TilePath& lane) const {
    auto path = lane.empty() ? std::nullopt : tiles_.findPath(from, lane.front());
    if (path) path->insert(path->end(), lane.begin() + 1, lane.end());
    return path;
}
