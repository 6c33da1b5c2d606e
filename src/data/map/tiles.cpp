#include "data/map/tiles.h"

#include <algorithm>
#include <array>
#include <limits>

namespace {

// What one sees of a tile: what was put on it hides what it is by nature.
TileType typeOf(bool floor, bool walkway, int doors, TileType object) {
    if (object != TileType::none) return object;
    if (floor && doors > 0) return TileType::door_front;
    if (walkway) return TileType::walkway;
    return floor ? TileType::floor : TileType::none;
}

}  // namespace

void Tiles::layTiles(Tile size) {
    size_ = size;
    const auto count = static_cast<std::size_t>(size.x + 2) * static_cast<std::size_t>(size.y + 2);
    fields_.assign(count, {});
    types_.assign(count, TileType::none);
    walkable_.assign(count, Land::none);
    steps_.assign(count, 0);
    wanted_.assign(count, 0);
    found_.clear();
}

template <class Change>
void Tiles::change(TileRect area, Change change) {
    const Tile end = {std::min(area.start.x + area.size.x, size_.x),
                      std::min(area.start.y + area.size.y, size_.y)};
    for (int y = std::max(area.start.y, 0); y < end.y; ++y) {
        for (int x = std::max(area.start.x, 0); x < end.x; ++x) {
            const int index = indexOf({x, y});
            Field& field = fields_[index];
            change(field);
            const bool was_open = isWalkable(types_[index]);
            types_[index] = typeOf(field.floor, field.walkway, field.doors, field.object);
            if (was_open && !isWalkable(types_[index])) ++times_taken_;
            walkable_[index] = isWalkable(types_[index]) ? field.land : Land::none;
        }
    }
}

void Tiles::initLandInfo(Land land, TileRect area) {
    change(area, [&](Field& field) { field = {.land = land, .locked = true, .floor = true}; });
}

void Tiles::initTrimLand(TileRect area) {
    change(area, [](Field& field) { field.floor = false; });
}

void Tiles::unlockLand(Land land) {
    for (Field& field : fields_) {
        if (field.land == land) field.locked = false;
    }
}

void Tiles::lockLand(Land land) {
    for (Field& field : fields_) {
        if (field.land == land) field.locked = true;
    }
}

void Tiles::setObjectType(Tile tile, TileType type) {
    change({tile, {1, 1}}, [&](Field& field) {
        if (type == TileType::walkway) {
            field.walkway = true;
        } else if (field.floor) {
            field.object = type == TileType::floor ? TileType::none : type;
        }
    });
}

void Tiles::changeOfficeGates(Tile tile, int delta) {
    change({tile, {1, 1}}, [&](Field& field) { field.doors = std::max(field.doors + delta, 0); });
}

int Tiles::getZorder(Tile tile) {
    // The steps leave room for what belongs just in front of a tile or just behind it.
    return std::clamp(5000 - 10 * (tile.x + tile.y), 11, 9999);
}

// Goes outwards over all that can be walked on, until a goal is found, and all others that are as near. A
// goal may be taken. Only what the last search has found is cleared.
template <class IsGoal>
void Tiles::spread(int from, Land land, IsGoal isGoal) const {
    const std::array<int, 4> ways = {1, -1, stride(), -stride()};
    for (const int tile : found_) steps_[tile] = 0;
    found_.assign(1, from);
    steps_[from] = 1;
    int last = std::numeric_limits<int>::max();
    for (std::size_t next = 0; next < found_.size() && steps_[found_[next]] < last; ++next) {
        const int here = found_[next];
        for (const int way : ways) {
            const int there = here + way;
            if (steps_[there]) continue;
            const bool goal = isGoal(there);
            if (!goal && walkable_[there] != land) continue;
            steps_[there] = steps_[here] + 1;
            found_.push_back(there);
            if (goal) last = steps_[there];
        }
    }
}

// From a tile back to where the search began, going straight as long as it can.
TilePath Tiles::descend(int from) const {
    const std::array<int, 4> ways = {1, -1, stride(), -stride()};
    TilePath path;
    path.reserve(steps_[from] - 1);
    int way = ways[0];
    for (int here = from; steps_[here] > 1;) {
        const auto leads = [&](int way) { return steps_[here + way] == steps_[here] - 1; };
        if (!leads(way)) way = *std::find_if(ways.begin(), ways.end(), leads);
        here += way;
        path.push_back({here % stride() - 1, here / stride() - 1});
    }
    return path;
}

std::optional<TilePath> Tiles::findPath(Tile from, Tile to) const {
    const int start = indexOf(from), goal = indexOf(to);
    const Land land = fields_[start].land != Land::none ? fields_[start].land : fields_[goal].land;
    if (!start || !goal || land == Land::none) return std::nullopt;
    if (start == goal) return TilePath();
    // From the goal, so that the way goes straight where it begins.
    spread(goal, land, [&](int tile) { return tile == start; });
    if (!steps_[start]) return std::nullopt;
    return descend(start);
}

std::optional<Tiles::Nearest> Tiles::findNearest(Tile from, std::span<const Tile> wanted) const {
    const int start = indexOf(from);
    if (!start || fields_[start].land == Land::none) return std::nullopt;
    // From the last to the first, so that the first counts where several are on one tile.
    for (std::size_t i = wanted.size(); i-- > 0;) wanted_[indexOf(wanted[i])] = static_cast<int>(i) + 1;
    wanted_[0] = 0;  // outside the grid nothing is found
    int nearest = wanted_[start];
    if (!nearest) {
        spread(start, fields_[start].land, [&](int tile) {
            const int which = wanted_[tile];
            if (which && (!nearest || which < nearest)) nearest = which;
            return which != 0;
        });
    }
    for (const Tile tile : wanted) wanted_[indexOf(tile)] = 0;
    if (!nearest) return std::nullopt;

    Nearest found{static_cast<std::size_t>(nearest) - 1, {}};
    const Tile goal = wanted[found.which];
    if (goal == from) return found;
    found.path = descend(indexOf(goal));
    found.path.back() = goal;
    std::rotate(found.path.begin(), found.path.end() - 1, found.path.end());
    std::ranges::reverse(found.path);
    return found;
}
