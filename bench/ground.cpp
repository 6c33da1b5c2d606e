// What walking and building cost on a ground full of rooms: a path across a land, a placement test at each
// step of a drag, and the ways of 800 patients and 200 staff to places all over the hospital.
#include <algorithm>

#include "data/map/ground.h"
#include "data/map/placement.h"
#include "data/map/tiles.h"
#include "data/map/ways.h"
#include "data/rooms.h"
#include "engine/files.h"
#include "engine/random.h"
#include "engine/tilemap.h"
#include "figure.h"

namespace {

// Rooms of 10 by 10, with a free tile around each, wherever one fits.
void fillWithRooms(Tiles& ground) {
    // Done before any tile is tested, so that rooms can go on all the lands and not just on those
    // open from the start.
    for (const Land land : every_land) ground.unlockLand(land);
    for (const Tile start : ground.area()) {
        // A start of {5, 5} gives a square from {5, 5} to {16, 16}, and in it a room from {6, 6}
        // to {15, 15}.
        const TileRect around = {start, {12, 12}}, room = {start + Tile{1, 1}, {10, 10}};
        bool free = !isBlocked(ground, room);
        // The square takes in the room's own tiles as well as the ring around it. Both tests read
        // the ground as earlier rooms have left it.
        for (const Tile tile : around) free = free && isWalkable(ground.getTileType(tile));
        if (!free) continue;
        for (const Tile tile : room) ground.setObjectType(tile, TileType::room);
    }
}

// To be called once the rooms are laid, or tiles that have since become rooms would still count as
// places to go.
TilePath placesToGo(const Tiles& ground) {
    TilePath places;
    for (const Tile tile : ground.area()) {
        if (ground.getLandID(tile) != Land::none && isWalkable(ground.getTileType(tile)))
            places.push_back(tile);
    }
    return places;
}

}  // namespace

int main(int, char**) {
    engine::Random random(1);
    loadTables(GAME_RESOURCES "/data");
    const auto map =
        engine::readTileMap(*engine::readFile(GAME_RESOURCES "/map/main.tmx"), "main.tmx").value();
    Tiles ground;
    // The same ground is laid again in each try, and the last one is what everything below works
    // on.
    figure("laying the ground", bestOf(10, 1, [&] { layGround(ground, map); }), "ms");
    const Walkways walkways(map);
    fillWithRooms(ground);

    // Set inside the measured call, so the caption can tell the length without another search.
    std::size_t steps = 0;
    const double across = bestOf(10, 100, [&] { steps = ground.findPath({16, 20}, {49, 64})->size(); });
    figure(("a path of " + std::to_string(steps) + " tiles between the rooms of a land").c_str(),
           across * 1000, "us", 50);

    double slowest = 0;
    // The best of ten tries for each tile keeps a chance delay out, and the largest of these bests
    // is the worst place on the map.
    for (const Tile start : ground.area())
        slowest = std::max(slowest, bestOf(10, 1, [&] { isBlocked(ground, {start, {1, 1}}); }));
    figure("the slowest placement test", slowest * 1000, "us", 100);

    const TilePath places = placesToGo(ground);
    require(places.size() > 1000, "there is hardly a place to go");
    // The upper bound is the last valid index, so there must be at least one place.
    const auto anywhere = [&] { return places[random.between(0, static_cast<int>(places.size()) - 1)]; };
    TilePath litter;
    while (litter.size() < 300) litter.push_back(anywhere());
    const double nearest = bestOf(10, 100, [&] { ground.findNearest({16, 20}, litter); });
    figure("the nearest of 300 pieces of litter", nearest * 1000, "us", 20);

    // Not set back between the tries, so the test at the end covers the ways of all of them.
    int lost = 0;
    const double everybody = bestOf(10, 1, [&] {
        for (int person = 0; person < 1000; ++person)
            lost += !findWay(ground, walkways, anywhere(), anywhere(), random.between(0, 3));
    });
    figure("1,000 ways through the hospital", everybody, "ms");
    require(lost == 0, std::to_string(lost) + " ways were not found");
    return verdict();
}
