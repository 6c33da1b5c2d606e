// The life of a full hospital alone, without pictures and server: six lands, 40 rooms, 200 staff, 800
// patients.
#include <array>
#include <iterator>
#include <string>

#include "data/map/doorways.h"
#include "data/map/ground.h"
#include "data/map/placement.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/patients.h"
#include "data/rooms.h"
#include "data/table.h"
#include "engine/files.h"
#include "engine/tilemap.h"
#include "figure.h"
#include "hospital/arrivals.h"
#include "hospital/places.h"
#include "hospital/rooms.h"

namespace {

using namespace hospital;

engine::TileMap readMap(const std::string& file) {
    return engine::readTileMap(engine::readFile(file).value(), file).value();
}

RoomTemplate insideOf(const std::string& name) {
    const std::string file = GAME_ART "/ui/ui_building/keshi_" + name + ".tmx";
    return *readRoomTemplate(readMap(file), file);
}

// Takes the first row of this profession. If there is none, it falls back on the first row of the
// table, which therefore must not be empty.
const EmployeeRow& anyOf(int profession) {
    for (const EmployeeRow& kind : EmployeeRow::all()) {
        if (kind.tp == profession) return kind;
    }
    return EmployeeRow::all().front();
}

// The member points to a row of the table rather than holding a copy, so the tables have to be
// loaded before and stay as they are.
Staff fresh(int profession) {
    return {.kind = &anyOf(profession), .hp = 100, .max_hp = 100, .morale = 100, .max_morale = 100};
}

bool fits(const Tiles& ground, TileRect footprint) {
    // One tile more on each side: a footprint at {5, 5} of 4 by 3 is tested from {4, 4} on, over 6
    // by 5 tiles.
    for (const Tile tile : TileRect{footprint.start - Tile{1, 1}, footprint.size + Tile{2, 2}}) {
        if (ground.getTileType(tile) != TileType::floor) return false;
    }
    return !isBlocked(ground, footprint);
}

// Rooms of these types in turn, wherever one fits beside its neighbours, each with somebody at work.
int build(Hospital& hospital, Tiles& ground, int number) {
    const struct {
        int type;
        RoomTemplate inside;
    } kinds[] = {{99, insideOf("reception")}, {100, insideOf("diagnosis")},     {200, insideOf("pharmacy")},
                 {302, insideOf("toilet")},   {101, insideOf("gaojizhenduan")}, {300, insideOf("lounge")}};
    int built = 0;
    for (const Tile start : ground.area()) {
        // The first kind to be tried goes on with the number of rooms built, and the others follow
        // if it doesn't fit. After 8 rooms the order is 2, 3, 4, 5, 0, 1. One start takes one room
        // at most, and none once the number is reached.
        for (std::size_t i = 0; i < std::size(kinds) && built < number; ++i) {
            const auto& [type, inside] = kinds[(static_cast<std::size_t>(built) + i) % std::size(kinds)];
            // One tile in from the start, so that the margin which fits() looks at begins on the
            // start itself.
            const TileRect footprint{start + Tile{1, 1}, inside.OfficeSize};
            if (!fits(ground, footprint)) continue;
            // Marked at once, because the next start is tested against this same ground.
            for (const Tile tile : footprint) ground.setObjectType(tile, TileType::room);
            const Id room =
                placeRoom(hospital, {type, 0, footprint, Side::front, ground.getLandID(start), &inside});
            // A room may employ nobody. Somebody of profession 1 is hired all the same but put in
            // no room, so the staff grows by one with each room, whatever its kind.
            const int profession = RoomTypeRow::get(type)->employs;
            const Id member = addMember(hospital, fresh(profession ? profession : 1), hospital.gate);
            if (profession) placeInRoom(hospital, member, room);
            ++built;
            break;
        }
    }
    return built;
}

}  // namespace

int main(int, char**) {
    loadTables(GAME_RESOURCES "/data");
    const engine::TileMap map = readMap(GAME_RESOURCES "/map/main.tmx");
    Tiles ground = readGround(GAME_RESOURCES);
    for (const Land land : every_land) ground.unlockLand(land);
    const Walkways walkways(map);
    Hospital hospital(ground, walkways, 1);
    hospital.conditions.level = 60;
    hospital.conditions.research = {{200, 7005}};
    // 40 rooms bring 40 members with them, and the loop below hires the other 160.
    const int rooms = build(hospital, ground, 40);
    while (hospital.people.size() < 200) addMember(hospital, fresh(3), hospital.gate);

    // They come as fast as they go, and have settled down before anybody measures.
    const int kinds[] = {300000, 300001, 300600};
    const auto fill = [&] {
        while (hospital.patientCount() < 800) addPatient(hospital, {.model = kinds[hospital.now % 3]});
    };
    // The happenings are cleared after each batch, since nobody here reads them and they would
    // otherwise be carried into the next.
    const auto pass = [&](int steps) {
        for (int step = 0; step < steps; ++step) hospital.step();
        hospital.happenings.clear();
    };
    // 120 rounds of 60 steps are 7,200 steps, with the patients brought back to 800 before each
    // round.
    for (int second = 0; second < 120; ++second) fill(), pass(60);

    // Staff and patients are both among the people, so 200 and 800 make the 1,000.
    require(rooms == 40 && hospital.people.size() >= 1000, "the hospital isn't full");
    // One try is 600 steps, hence the division. Topping up the patients is part of the time, but
    // happens just once a try, so their number may sink in between.
    const double step = bestOf(20, 1, [&] { fill(), pass(600); }) / 600;
    figure(("a step: " + std::to_string(rooms) + " rooms, 200 staff, 800 patients").c_str(), step, "ms",
           0.02);
    return verdict();
}
