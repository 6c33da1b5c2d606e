#include "data/map/walkways.h"

#include <algorithm>
#include <optional>

#include "data/map/tiles.h"
#include "engine/tilemap.h"

namespace {

// The walkways run from the low end to the high one.
enum Side { low, high };

// Where people come onto the map: on which side of which walkway.
struct SpawnPoint {
    Spawn spawn;
    int walkway;
    Side side;
};
constexpr SpawnPoint spawn_points[] = {
    {Spawn::a, 1, high}, {Spawn::b, 1, low}, {Spawn::c, 13, high}, {Spawn::d, 4, low}, {Spawn::e, 2, high},
};
// The whole way of those who come by the main entrance.
constexpr int main_entrance = 5;

// Along which walkways people come into a land, and on which side of the last one they arrive.
struct WayIn {
    Spawn from;
    Land to;
    std::vector<int> walkways;
    Side arrival;
};
const WayIn ways_in[] = {
    {Spawn::a, Land{90}, {1, 4, 3}, low},     {Spawn::b, Land{90}, {1, 5}, high},
    {Spawn::c, Land{90}, {13, 8, 9}, low},    {Spawn::d, Land{90}, {4, 3}, low},
    {Spawn::e, Land{90}, {2, 4, 3}, low},     {Spawn::a, Land{91}, {1, 4, 8, 11}, low},
    {Spawn::b, Land{91}, {13, 8, 11}, low},   {Spawn::c, Land{91}, {13, 8, 11}, low},
    {Spawn::d, Land{91}, {4, 8, 11}, low},    {Spawn::e, Land{91}, {2, 4, 8, 11}, low},
    {Spawn::a, Land{92}, {1, 4, 8, 9}, high}, {Spawn::b, Land{92}, {13, 8, 9}, high},
    {Spawn::c, Land{92}, {13, 8, 9}, high},   {Spawn::d, Land{92}, {4, 8, 9}, high},
    {Spawn::e, Land{92}, {2, 4, 8, 9}, high}, {Spawn::a, Land{93}, {1, 4, 3}, high},
    {Spawn::b, Land{93}, {1, 4, 3}, high},    {Spawn::c, Land{93}, {13, 8, 6}, low},
    {Spawn::d, Land{93}, {4, 3}, high},       {Spawn::e, Land{93}, {2, 4, 3}, high},
    {Spawn::a, Land{94}, {1, 4, 8, 7}, high}, {Spawn::b, Land{94}, {13, 8, 7}, high},
    {Spawn::c, Land{94}, {13, 8, 7}, high},   {Spawn::d, Land{94}, {4, 8, 7}, high},
    {Spawn::e, Land{94}, {2, 4, 8, 7}, high}, {Spawn::a, Land{95}, {1, 4, 8, 12}, high},
    {Spawn::b, Land{95}, {13, 8, 12}, high},  {Spawn::c, Land{95}, {13, 8, 12}, high},
    {Spawn::d, Land{95}, {4, 8, 12}, high},   {Spawn::e, Land{95}, {2, 4, 8, 12}, high},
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
    {Land{90}, Land{91}, high, {10}, low},        {Land{90}, Land{92}, low, {9}, high},
    {Land{90}, Land{93}, low, {3}, high},         {Land{90}, Land{94}, low, {9, 8, 7}, high},
    {Land{90}, Land{95}, low, {9, 8, 12}, high},  {Land{91}, Land{92}, low, {11, 8, 9}, high},
    {Land{91}, Land{93}, low, {11, 8, 6}, low},   {Land{91}, Land{94}, low, {11, 8, 7}, high},
    {Land{91}, Land{95}, low, {11, 8, 12}, high}, {Land{92}, Land{93}, high, {9, 8, 6}, low},
    {Land{92}, Land{94}, low, {14}, high},        {Land{92}, Land{95}, high, {15}, low},
    {Land{93}, Land{94}, low, {6, 8, 7}, high},   {Land{93}, Land{95}, low, {6, 8, 12}, high},
    {Land{94}, Land{95}, high, {7, 8, 12}, high},
};
// These lead from one land straight into the next. They are kept free from end to end.
constexpr int crossings[] = {14, 15};

// Up from the promenade, and the row before each dormitory.
constexpr int up_to_dormitories = 16;
constexpr int dormitory_rows[] = {17, 18, 19};

// Here people don't set out in one row: every lane begins a tile after the one before it.
constexpr int staggered[] = {1, 13, 17, 18, 19};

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

void stagger(Lanes& lanes) {
    for (std::size_t lane = 0; lane < lanes.size(); ++lane) {
        TilePath& path = lanes[lane];
        path.erase(path.begin(), path.begin() + std::min(lane, path.size()));
    }
}

std::optional<Walkway> readWalkway(const engine::TileMap& map, const engine::MapObject& object, int number) {
    Walkway walkway = {object.type == "1", tilesOf(object, map), {}};
    walkway.lanes = lanesOf(walkway.area, walkway.along_y);
    // Before a dormitory there is room for one lane only, which all four share.
    if (std::ranges::count(dormitory_rows, number)) walkway.lanes.fill(walkway.lanes.front());
    if (std::ranges::count(staggered, number)) stagger(walkway.lanes);
    const bool whole = std::ranges::none_of(walkway.lanes, &TilePath::empty);
    return whole && !object.type.empty() ? std::optional(std::move(walkway)) : std::nullopt;
}

std::array<Tile, 4> tilesAt(const Walkway& walkway, Side side) {
    std::array<Tile, 4> tiles;
    for (std::size_t lane = 0; lane < tiles.size(); ++lane)
        tiles[lane] = side == low ? walkway.lanes[lane].front() : walkway.lanes[lane].back();
    return tiles;
}

// Goes along each walkway up to where the next one crosses it, and turns into it there. The first lane
// decides in which direction; a lane that has already passed its turning goes no further.
Lanes follow(const Network& network, std::array<Tile, 4> now, const std::vector<int>& numbers, Side arrival) {
    Lanes way;
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        const Walkway& walkway = network.at(numbers[i]);
        const bool last = i + 1 == numbers.size();
        const auto goals = last ? tilesAt(walkway, arrival) : tilesAt(network.at(numbers[i + 1]), low);
        const auto cross = tilesAt(walkway, low);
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
    return way.departure == low ? first.lanes : backwards(first.lanes);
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

Network readNetwork(const engine::TileMap& map, std::vector<std::string>& faults) {
    Network network;
    const engine::MapGroup* group = map.group("path");
    if (!group) {
        faults.emplace_back("ERROR: PathManager:Init() failed, cann't get path group");
        return network;
    }
    for (int number = 1; number <= last_walkway; ++number) {
        const std::string name = "path_" + std::to_string(number);
        const engine::MapObject* object = group->find(name);
        if (auto walkway = object ? readWalkway(map, *object, number) : std::nullopt) {
            network[number] = std::move(*walkway);
        } else {
            faults.push_back("ERROR: PathManager:InitPathInfo() failed, obj: " + name);
        }
    }
    return network;
}

bool has(const Network& network, const std::vector<int>& numbers) {
    return std::ranges::all_of(numbers, [&](int number) { return network.contains(number); });
}

template <class Key>
const Lanes& find(const std::map<Key, Lanes>& ways, const Key& key) {
    static const Lanes none;
    const auto found = ways.find(key);
    return found == ways.end() ? none : found->second;
}

}  // namespace

Walkways::Walkways(const engine::TileMap& map) : cars_(map), faults_(cars_.faults()) {
    Network network = readNetwork(map, faults_);
    for (const WayIn& way : ways_in) {
        const auto point = std::ranges::find(spawn_points, way.from, &SpawnPoint::spawn);
        if (!has(network, way.walkways) || !has(network, {point->walkway})) continue;
        const auto start = tilesAt(network[point->walkway], point->side);
        from_spawn_[{way.from, way.to}] = follow(network, start, way.walkways, way.arrival);
    }
    for (const WayAcross& way : ways_across) {
        if (!has(network, way.walkways)) continue;
        between_[{way.from, way.to}] = across(network, way);
        between_[{way.to, way.from}] = backwards(between_[{way.from, way.to}]);
    }
    for (const Land land : every_land) {
        if (has(network, {main_entrance}))
            from_spawn_[{Spawn::f, land}] = from_spawn_[{Spawn::g, land}] = network[main_entrance].lanes;
        for (int dormitory = 1; dormitory <= 3; ++dormitory) {
            const int row = dormitory_rows[dormitory - 1];
            const auto promenade = from_spawn_.find({Spawn::c, land});
            if (promenade == from_spawn_.end() || !has(network, {up_to_dormitories, row})) continue;
            to_dormitory_[{land, dormitory}] =
                toDoor(promenade->second, network[up_to_dormitories], network[row]);
        }
    }
    for (const auto& [number, walkway] : network) {
        const bool crossing = std::ranges::count(crossings, number) > 0;
        for (const TilePath& lane : walkway.lanes) {
            if (crossing) crossings_.insert(crossings_.end(), lane.begin(), lane.end());
            ends_.insert(ends_.end(), {lane.front(), lane.back()});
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

void Walkways::keepFree(Tiles& ground) const {
    for (const Tile tile : crossings_) ground.setObjectType(tile, TileType::walkway);
    for (const Tile tile : ends_) {
        if (ground.getLandID(tile) != Land::none) ground.setObjectType(tile, TileType::walkway);
    }
}
