// What walking and building cost on a ground full of rooms: a path across a land, a placement test at each
// step of a drag, and the ways of 800 patients and 200 staff to places all over the hospital.
#include <algorithm>
#include <chrono>
#include <iostream>

#include "app/map/path_manager.h"
#include "data/map/ground.h"
#include "data/map/placement.h"
#include "data/rooms.h"
#include "engine/files.h"
#include "engine/random.h"
#include "engine/tilemap.h"

namespace {

// In microseconds, the best of several rounds: what else runs on the machine only ever adds to it.
template <class Work>
double measure(Work work) {
    double best = 1e9;
    for (int round = 0; round < 10; ++round) {
        const auto start = std::chrono::steady_clock::now();
        work();
        const std::chrono::duration<double, std::micro> taken = std::chrono::steady_clock::now() - start;
        best = std::min(best, taken.count());
    }
    return best;
}

// Rooms of 10 by 10, with a free tile around each, wherever one fits.
void fillWithRooms(tiles& ground) {
    for (const Land land : every_land) ground.unlockLand(land);
    for (const Tile start : ground.area()) {
        const TileRect around = {start, {12, 12}}, room = {start + Tile{1, 1}, {10, 10}};
        bool free = !isBlocked(ground, room);
        for (const Tile tile : around) free = free && isWalkable(ground.getTileType(tile));
        if (!free) continue;
        for (const Tile tile : room) ground.setObjectType(tile, TileType::room);
    }
}

TilePath placesToGo(const tiles& ground) {
    TilePath places;
    for (const Tile tile : ground.area()) {
        if (ground.getLandID(tile) != Land::none && isWalkable(ground.getTileType(tile)))
            places.push_back(tile);
    }
    return places;
}

}  // namespace

int main() {
    GameSession session;
    engine::Random random(1);
    loadTables(GAME_RESOURCES "/data");
    const auto map =
        engine::readTileMap(*engine::readFile(GAME_RESOURCES "/map/main.tmx"), "main.tmx").value();
    tiles& ground = tiles::getInstance();
    PathManager& paths = PathManager::getInstance();
    std::cout << "laying the ground: " << measure([&] { layGround(ground, map); }) / 1000 << " ms\n";
    paths.Init(map, random);
    fillWithRooms(ground);

    constexpr int calls = 100;
    std::size_t steps = 0;
    const double across = measure([&] {
        for (int call = 0; call < calls; ++call) steps = ground.findPath({16, 20}, {49, 64})->size();
    });
    std::cout << "a path of " << steps << " tiles across land 90: " << across / calls << " us (mark: 50)\n";

    double slowest = 0;
    for (const Tile start : ground.area())
        slowest = std::max(slowest, measure([&] { isBlocked(ground, {start, {1, 1}}); }));
    std::cout << "the slowest placement test: " << slowest << " us (mark: 100)\n";

    const TilePath places = placesToGo(ground);
    const auto anywhere = [&] { return places[random.between(0, static_cast<int>(places.size()) - 1)]; };
    int lost = 0;
    const double everybody = measure([&] {
        for (int person = 0; person < 1000; ++person) lost += !paths.FindPath(anywhere(), anywhere());
    });
    std::cout << "1,000 ways through the hospital: " << everybody / 1000 << " ms, " << lost << " not found\n";
    return lost || across / calls > 50 || slowest > 100;
}
