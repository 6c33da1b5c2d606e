#include "data/map/tiles.h"

#include <algorithm>
#include <array>

namespace {

// What one sees of a tile: what was put on it hides what it is by nature.
TileType typeOf(bool floor, bool walkway, int doors, TileType object) {
    if (object != TileType::none) return object;
    if (floor && doors > 0) return TileType::door_front;
    if (walkway) return TileType::walkway;
    return floor ? TileType::floor : TileType::none;
}

}  // namespace

void tiles::init_all_tiles(Tile size) {
    size_ = size;
    const auto count = static_cast<std::size_t>(size.x + 2) * static_cast<std::size_t>(size.y + 2);
    fields_.assign(count, {});
    types_.assign(count, TileType::none);
    walkable_.assign(count, Land::none);
    steps_.assign(count, 0);
    found_.clear();
}

template <class Change>
void tiles::change(TileRect area, Change change) {
    const Tile end = {std::min(area.start.x + area.size.x, size_.x),
                      std::min(area.start.y + area.size.y, size_.y)};
    for (int y = std::max(area.start.y, 0); y < end.y; ++y) {
        for (int x = std::max(area.start.x, 0); x < end.x; ++x) {
            const int index = indexOf({x, y});
            Field& field = fields_[index];
            change(field);
            types_[index] = typeOf(field.floor, field.walkway, field.doors, field.object);
            walkable_[index] = isWalkable(types_[index]) ? field.land : Land::none;
        }
    }
}

void tiles::initLandInfo(Land land, TileRect area) {
    change(area, [&](Field& field) { field = {.land = land, .locked = true, .floor = true}; });
}

void tiles::initTrimLand(TileRect area) {
    change(area, [](Field& field) { field.floor = false; });
}

void tiles::unlockLand(Land land) {
    for (Field& field : fields_) {
        if (field.land == land) field.locked = false;
    }
}

void tiles::lockLand(Land land) {
    for (Field& field : fields_) {
        if (field.land == land) field.locked = true;
    }
}

void tiles::setObjectType(Tile tile, TileType type) {
    change({tile, {1, 1}}, [&](Field& field) {
        if (type == TileType::walkway) {
            field.walkway = true;
        } else if (field.floor) {
            field.object = type == TileType::floor ? TileType::none : type;
        }
    });
}

void tiles::changeOfficeGates(Tile tile, int delta) {
    change({tile, {1, 1}}, [&](Field& field) { field.doors = std::max(field.doors + delta, 0); });
}

int tiles::getZorder(Tile tile) {
    // The steps leave room for what belongs just in front of a tile or just behind it.
    return std::clamp(5000 - 10 * (tile.x + tile.y), 11, 9999);
}

std::optional<TilePath> tiles::findPath(Tile from, Tile to) const {
    const int start = indexOf(from), goal = indexOf(to);
    const Land land = fields_[start].land != Land::none ? fields_[start].land : fields_[goal].land;
    if (!start || !goal || land == Land::none) return std::nullopt;
    if (start == goal) return TilePath();
    const std::array<int, 4> ways = {1, -1, stride(), -stride()};

    // From the goal outwards, until the start is found. Only what the last search has found is cleared.
    for (const int tile : found_) steps_[tile] = 0;
    found_.assign(1, goal);
    steps_[goal] = 1;
    for (std::size_t next = 0; next < found_.size() && !steps_[start]; ++next) {
        const int here = found_[next];
        for (const int way : ways) {
            const int there = here + way;
            if (steps_[there] || (walkable_[there] != land && there != start)) continue;
            steps_[there] = steps_[here] + 1;
            found_.push_back(there);
        }
    }
    if (!steps_[start]) return std::nullopt;

    TilePath path;
    path.reserve(steps_[start] - 1);
    int way = ways[0];
    for (int here = start; here != goal;) {
        const auto leads = [&](int way) { return steps_[here + way] == steps_[here] - 1; };
        if (!leads(way)) way = *std::find_if(ways.begin(), ways.end(), leads);
        here += way;
        path.push_back({here % stride() - 1, here / stride() - 1});
    }
    return path;
}
