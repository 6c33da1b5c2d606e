#include "data/map/car_ways.h"

#include <algorithm>
#include <initializer_list>

#include "data/map/ways.h"
#include "engine/tilemap.h"

namespace {

constexpr const char* roads = "path_vehiclesrun";
constexpr const char* footpaths = "path_tovehicles";

// The road that all lanes meet, and its end, where cars leave the map.
constexpr int road = 2, exit_road = 1;
// The lane of parking place 1 has the highest number.
constexpr int laneOf(int place) {
    return 13 - place;
}

// The footpaths along the parking places, and the avenue that leads there from all lands.
constexpr int first_row = 11, second_row = 19, second_row_from = 9;
constexpr int avenue = 12;

// How a land is joined to the avenue. Some of these footpaths are drawn the other way round.
struct Exit {
    Land land;
    int footpath;
    bool reversed;
};
constexpr Exit exits[] = {{Land::home, 18, false}, {Land{91}, 13, false}, {Land{92}, 15, true},
                          {Land{93}, 17, false},   {Land{94}, 16, true},  {Land{95}, 14, true}};

// The straight runs of a group, by their numbers.
using Runs = std::map<int, TilePath>;

Runs readRuns(const engine::TileMap& map, const std::string& group, std::vector<std::string>& faults) {
    Runs runs;
    const engine::MapGroup* const found = map.group(group);
    for (int number = 1; found && number <= static_cast<int>(found->objects.size()); ++number) {
        const std::string name = group + "_" + std::to_string(number);
        const engine::MapObject* const object = found->find(name);
        if (!object || object->type.empty()) {
            faults.push_back("ERROR: carMgr:InitPathInfo() failed, obj: " + name);
            continue;
        }
        const auto [start, size] = tilesOf(*object, map);
        const bool along_y = object->type == "1";
        for (int i = 0; i < (along_y ? size.y : size.x); ++i)
            runs[number].push_back(start + (along_y ? Tile{0, i} : Tile{i, 0}));
    }
    return runs;
}

// Each run is entered where the one before it ends, anywhere along its length.
TilePath join(std::initializer_list<TilePath> runs) {
    TilePath way;
    Tile end;
    for (const TilePath& run : runs) {
        if (run.empty()) continue;
        const auto turn = way.empty() ? run.begin() : std::ranges::find(run, end);
        if (turn != run.end()) way.insert(way.end(), way.empty() ? turn : turn + 1, run.end());
        end = run.back();
    }
    return way;
}

}  // namespace

CarWays::CarWays(const engine::TileMap& map) {
    Runs drive = readRuns(map, roads, faults_), walk = readRuns(map, footpaths, faults_);
    std::array<TilePath, places> last_steps;
    for (int place = 1; place <= places; ++place) {
        const auto i = static_cast<std::size_t>(place) - 1;
        const TilePath& lane = drive[laneOf(place)];
        drives_[i].out = join({lane, backwards(drive[road]), backwards(drive[exit_road])});
        drives_[i].back = backwards(join({lane, drive[road]}));
        const TilePath row = place < second_row_from ? walk[first_row] : backwards(walk[second_row]);
        last_steps[i] = backwards(join({backwards(walk[place]), row}));
    }
    for (const auto& [land, footpath, reversed] : exits) {
        const TilePath& out = walk[footpath];
        const TilePath to_cars = join({reversed ? backwards(out) : out, walk[avenue]});
        for (std::size_t i = 0; i < places; ++i) walks_[land][i] = join({to_cars, last_steps[i]});
    }
}

const TilePath& CarWays::walk(Land land, int place) const {
    static const TilePath none;
    const auto found = walks_.find(walks_.contains(land) ? land : Land::home);
    return found == walks_.end() ? none : found->second.at(static_cast<std::size_t>(place) - 1);
}
