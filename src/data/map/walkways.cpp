#include "data/map/walkways.h"

#include <algorithm>
#include <optional>

#include "data/map/tiles.h"
#include "engine/tilemap.h"

namespace {

enum Side { begin, end };

// Where people come onto the map: on which side of which walkway.
struct SpawnPoint {
    Spawn spawn;
    int walkway;
    Side side;
};
constexpr SpawnPoint spawn_points[] = {
    {Spawn::a, 1, end}, {Spawn::b, 1, begin}, {Spawn::c, 13, end}, {Spawn::d, 4, begin}, {Spawn::e, 2, end},
};
// Spawn point f is where this one begins, and the whole way.
constexpr int main_entrance = 5;

// Along which walkways people come into a land, and on which side of the last one they arrive.
struct WayIn {
    Spawn from;
    Land to;
    std::vector<int> walkways;
    Side arrival;
};
const WayIn ways_in[] = {
    {Spawn::a, Land{90}, {1, 4, 3}, begin},   {Spawn::b, Land{90}, {1, 5}, end},
    {Spawn::c, Land{90}, {13, 8, 9}, begin},  {Spawn::d, Land{90}, {4, 3}, begin},
    {Spawn::e, Land{90}, {2, 4, 3}, begin},   {Spawn::a, Land{91}, {1, 4, 8, 11}, begin},
    {Spawn::b, Land{91}, {13, 8, 11}, begin}, {Spawn::c, Land{91}, {13, 8, 11}, begin},
    {Spawn::d, Land{91}, {4, 8, 11}, begin},  {Spawn::e, Land{91}, {2, 4, 8, 11}, begin},
    {Spawn::a, Land{92}, {1, 4, 8, 9}, end},  {Spawn::b, Land{92}, {13, 8, 9}, end},
    {Spawn::c, Land{92}, {13, 8, 9}, end},    {Spawn::d, Land{92}, {4, 8, 9}, end},
    {Spawn::e, Land{92}, {2, 4, 8, 9}, end},  {Spawn::a, Land{93}, {1, 4, 3}, end},
    {Spawn::b, Land{93}, {1, 4, 3}, end},     {Spawn::c, Land{93}, {13, 8, 6}, begin},
    {Spawn::d, Land{93}, {4, 3}, end},        {Spawn::e, Land{93}, {2, 4, 3}, end},
    {Spawn::a, Land{94}, {1, 4, 8, 7}, end},  {Spawn::b, Land{94}, {13, 8, 7}, end},
    {Spawn::c, Land{94}, {13, 8, 7}, end},    {Spawn::d, Land{94}, {4, 8, 7}, end},
    {Spawn::e, Land{94}, {2, 4, 8, 7}, end},  {Spawn::a, Land{95}, {1, 4, 8, 12}, end},
    {Spawn::b, Land{95}, {13, 8, 12}, end},   {Spawn::c, Land{95}, {13, 8, 12}, end},
    {Spawn::d, Land{95}, {4, 8, 12}, end},    {Spawn::e, Land{95}, {2, 4, 8, 12}, end},
};

// The same from land to land, with the side of the first walkway on which they set out. Back they go the same
// way.
struct WayAcross {
    Land from, to;
    Side departure;
    std::vector<int> walkways;
    Side arrival;
};
const WayAcross ways_across[] = {
    {Land{90}, Land{91}, end, {10}, begin},         {Land{90}, Land{92}, begin, {9}, end},
    {Land{90}, Land{93}, begin, {3}, end},          {Land{90}, Land{94}, begin, {9, 8, 7}, end},
    {Land{90}, Land{95}, begin, {9, 8, 12}, end},   {Land{91}, Land{92}, begin, {11, 8, 9}, end},
    {Land{91}, Land{93}, begin, {11, 8, 6}, begin}, {Land{91}, Land{94}, begin, {11, 8, 7}, end},
    {Land{91}, Land{95}, begin, {11, 8, 12}, end},  {Land{92}, Land{93}, end, {9, 8, 6}, begin},
    {Land{92}, Land{94}, begin, {14}, end},         {Land{92}, Land{95}, end, {15}, begin},
    {Land{93}, Land{94}, begin, {6, 8, 7}, end},    {Land{93}, Land{95}, begin, {6, 8, 12}, end},
    {Land{94}, Land{95}, end, {7, 8, 12}, end},
};
// These lead from one land straight into the next: they belong to nobody's building ground.
constexpr int crossings[] = {14, 15};

// Up from the promenade, and the row before each dormitory.
constexpr int up_to_dormitories = 16;
constexpr int dormitory_rows[] = {17, 18, 19};

constexpr int last_walkway = 19;

struct Walkway {
    bool along_y = false;
    TileRect area;
    Walkways::Lanes lanes;
};

using Lanes = Walkways::Lanes;
using Network = std::map<int, Walkway>;

// Its first four lanes, each from the low end to the high end.
Lanes lanesOf(const TileRect& area, bool along_y) {
    Lanes lanes;
    const int length = along_y ? area.size.y : area.size.x;
    const int width = std::min(along_y ? area.size.x : area.size.y, 4);
    for (int lane = 0; lane < width; ++lane) {
        for (int i = 0; i < length; ++i)
            lanes[lane].push_back(area.start + (along_y ? Tile{lane, i} : Tile{i, lane}));
    }
    return lanes;
}

// Every lane begins a tile after the one before it: so people don't set out in one row.
void stagger(Lanes& lanes) {
    for (std::size_t lane = 0; lane < lanes.size(); ++lane) {
        TilePath& path = lanes[lane];
        path.erase(path.begin(), path.begin() + std::min(lane, path.size()));
    }
}

std::optional<Walkway> readWalkway(const engine::TileMap& map, const engine::MapObject& object, int number) {
    Walkway walkway = {object.type == "1", tilesOf(object, map), {}};
    walkway.lanes = lanesOf(walkway.area, walkway.along_y);
    if (std::ranges::count(dormitory_rows, number)) walkway.lanes.fill(walkway.lanes.front());
    if (number == 1 || number == 13 || std::ranges::count(dormitory_rows, number)) stagger(walkway.lanes);
    const bool whole = std::ranges::none_of(walkway.lanes, &TilePath::empty);
    return whole && !object.type.empty() ? std::optional(std::move(walkway)) : std::nullopt;
}

std::array<Tile, 4> tilesAt(const Walkway& walkway, Side side) {
    std::array<Tile, 4> tiles;
    for (std::size_t lane = 0; lane < tiles.size(); ++lane)
        tiles[lane] = side == begin ? walkway.lanes[lane].front() : walkway.lanes[lane].back();
    return tiles;
}

// Goes along each walkway up to the beginning of the next one, and turns into it there. The first lane
// decides in which direction; a lane that has already passed its turning goes no further.
Lanes follow(const Network& network, std::array<Tile, 4> now, const std::vector<int>& numbers, Side arrival) {
    Lanes way;
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        const Walkway& walkway = network.at(numbers[i]);
        const bool last = i + 1 == numbers.size();
        const auto goals = last ? tilesAt(walkway, arrival) : tilesAt(network.at(numbers[i + 1]), begin);
        const auto cross = tilesAt(walkway, begin);
        const auto along = walkway.along_y ? &Tile::y : &Tile::x;
        const int step = goals[0].*along > now[0].*along ? 1 : -1;
        for (std::size_t lane = 0; lane < way.size(); ++lane) {
            const int goal = goals[lane].*along;
            for (Tile tile = now[lane]; (goal - tile.*along) * step >= 0; tile.*along += step) {
                // A turn belongs to two walkways: nobody takes its tile twice.
                if (way[lane].empty() || way[lane].back() != tile) way[lane].push_back(tile);
            }
            now[lane] = cross[lane];
            now[lane].*along = goal;
        }
    }
    return way;
}

Lanes backwards(Lanes lanes) {
    for (TilePath& lane : lanes) std::ranges::reverse(lane);
    return lanes;
}

Lanes across(const Network& network, const WayAcross& way) {
    const Walkway& first = network.at(way.walkways.front());
    if (way.walkways.size() > 1)
        return follow(network, tilesAt(first, way.departure), way.walkways, way.arrival);
    return way.departure == begin ? first.lanes : backwards(first.lanes);
}

// Back along the way on which patients come from the promenade, as far as the road to the dormitories, up
// this road and along the row in front of the door.
Lanes toDoor(Lanes from_promenade, const Walkway& road, const Walkway& row) {
    Lanes way = backwards(std::move(from_promenade));
    for (int lane = 0; lane < 4; ++lane) {
        TilePath& path = way[lane];
        path.resize(path.size() - std::min<std::size_t>(path.size(), 3 - lane));
        for (int y = road.area.start.y + lane + 1; y <= row.area.start.y; ++y)
            path.push_back({road.area.start.x + lane, y});
        for (int x = 1 + lane; x <= row.area.size.x; ++x) path.push_back(row.area.start + Tile{x, 0});
    }
    return way;
}

template <class Key>
const Lanes& find(const std::map<Key, Lanes>& ways, const Key& key) {
    static const Lanes none;
    const auto found = ways.find(key);
    return found == ways.end() ? none : found->second;
}

}  // namespace

Walkways::Walkways(const engine::TileMap& map) {
    const engine::MapGroup* group = map.group("path");
    if (!group) {
        faults_.emplace_back("ERROR: PathManager:Init() failed, cann't get path group");
        return;
    }
    Network network;
    for (int number = 1; number <= last_walkway; ++number) {
        const std::string name = "path_" + std::to_string(number);
        const engine::MapObject* object = group->find(name);
        if (auto walkway = object ? readWalkway(map, *object, number) : std::nullopt) {
            network[number] = std::move(*walkway);
        } else {
            faults_.push_back("ERROR: PathManager:InitPathInfo() failed, obj: " + name);
        }
    }

    // What is missing has no lanes, and neither have the ways over it.
    const auto has = [&](const auto& numbers) {
        return std::ranges::all_of(numbers, [&](int number) { return network.contains(number); });
    };
    for (const WayIn& way : ways_in) {
        const auto point = std::ranges::find(spawn_points, way.from, &SpawnPoint::spawn);
        if (!has(way.walkways) || !network.contains(point->walkway)) continue;
        const auto start = tilesAt(network[point->walkway], point->side);
        from_spawn_[{way.from, way.to}] = follow(network, start, way.walkways, way.arrival);
    }
    for (const Land land : every_land) {
        if (!network.contains(main_entrance)) break;
        from_spawn_[{Spawn::f, land}] = from_spawn_[{Spawn::g, land}] = network[main_entrance].lanes;
    }
    for (const WayAcross& way : ways_across) {
        if (!has(way.walkways)) continue;
        between_[{way.from, way.to}] = across(network, way);
        between_[{way.to, way.from}] = backwards(between_[{way.from, way.to}]);
    }
    for (const Land land : every_land) {
        for (int dormitory = 1; dormitory <= 3; ++dormitory) {
            const int row = dormitory_rows[dormitory - 1];
            if (!has(std::array{up_to_dormitories, row}) || !from_spawn_.contains({Spawn::c, land})) continue;
            to_dormitory_[{land, dormitory}] =
                toDoor(from_spawn_[{Spawn::c, land}], network[up_to_dormitories], network[row]);
        }
    }

    for (const auto& [number, walkway] : network) {
        for (const TilePath& lane : walkway.lanes) {
            if (std::ranges::count(crossings, number)) {
                crossings_.insert(crossings_.end(), lane.begin(), lane.end());
            } else {
                ends_.insert(ends_.end(), {lane.front(), lane.back()});
            }
        }
    }
}

const Lanes& Walkways::fromSpawn(Spawn spawn, Land land) const {
    return find(from_spawn_, {spawn, land});
}

const Lanes& Walkways::between(Land from, Land to) const {
    return find(between_, {from, to});
}

const Lanes& Walkways::toDormitory(Land land, int dormitory) const {
    return find(to_dormitory_, {land, dormitory});
}

void Walkways::keepFree(tiles& ground) const {
    for (const Tile tile : crossings_) ground.setObjectType(tile, TileType::walkway);
    for (const Tile tile : ends_) {
        if (ground.getLandID(tile) != Land::none) ground.setObjectType(tile, TileType::walkway);
    }
}
