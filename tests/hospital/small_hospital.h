#pragma once

#include <algorithm>
#include <map>
#include <string>

#include "data/map/doorways.h"
#include "data/map/ground.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/table.h"
#include "engine/files.h"
#include "engine/tilemap.h"
#include "hospital/arrivals.h"
#include "hospital/places.h"
#include "hospital/rooms.h"
#include "hospital/sources.h"

// The hospital's own ground with a few rooms, without a game around it.
class SmallHospital {
 public:
    explicit SmallHospital(std::uint64_t seed = 1) : hospital(ground_, walkways_, seed) {
        ground_.unlockLand(Land::home);
        hospital.conditions.quota = 1000;
        hospital.conditions.research = {{200, 7003}, {201, 7103}, {205, 7508}, {210, 8005}};
    }

    void unlock(Land land) { ground_.unlockLand(land); }
    // A room with its door in front, and its ground taken.
    hospital::Id build(int type, Tile start, Side door = Side::front) {
        static std::map<int, RoomTemplate> templates;
        static const std::map<int, std::string> files = {
            {99, "reception"}, {100, "diagnosis"}, {101, "gaojizhenduan"}, {102, "xray"},
            {200, "pharmacy"}, {201, "zhushe"},    {205, "wushu"},         {210, "clone"},
            {300, "lounge"},   {302, "toilet"},    {304, "study"},         {305, "icu"}};
        if (!templates.contains(type)) {
            const std::string file = GAME_ART "/ui/ui_building/keshi_" + files.at(type) + ".tmx";
            templates[type] = *readRoomTemplate(read(file), file);
        }
        const RoomTemplate& inside = templates[type];
        const TileRect footprint{start, inside.OfficeSize};
        return build({type, 0, footprint, door, ground_.getLandID(start), &inside});
    }
    hospital::Id build(const hospital::RoomPlan& plan) {
        cover(plan.footprint, TileType::room);
        for (const Tile tile : doorwayOf(plan.type, plan.footprint, plan.door).front)
            ground_.changeOfficeGates(tile, 1);
        const hospital::Id id = placeRoom(hospital, plan);
        plans_.push_back({id, plan});
        return id;
    }
    const hospital::RoomPlan& planOf(hospital::Id room) const {
        return std::ranges::find(plans_, room, &std::pair<hospital::Id, hospital::RoomPlan>::first)->second;
    }
    // After everybody had to leave it, it works again as before.
    void reopen(hospital::Id room) {
        cover(planOf(room).footprint, TileType::room);
        reopenRoom(hospital, room, planOf(room));
    }
    // Something stands there now; or nothing any more, when it is `floor`.
    void cover(TileRect area, TileType type) {
        for (const Tile tile : area) ground_.setObjectType(tile, type);
    }
    // The first of their kind in the staff's table.
    hospital::Id hire(hospital::Kind kind, hospital::Id room) {
        const EmployeeRow* able = nullptr;
        for (const EmployeeRow& one : EmployeeRow::all()) {
            if (!able && one.tp == static_cast<int>(kind)) able = &one;
        }
        return hire(*able, room);
    }
    hospital::Id hire(const EmployeeRow& kind, hospital::Id room) {
        const hospital::Staff staff{
            .kind = &kind, .charm = kind.mood, .hp = 100, .max_hp = 100, .morale = 100, .max_morale = 100};
        const hospital::Id member = addMember(hospital, staff, hospital.gate);
        if (room) placeInRoom(hospital, member, room);
        return member;
    }
    // The first member of the staff's table with this face.
    hospital::Id hireFace(int image, hospital::Id room) {
        const auto staff = EmployeeRow::all();
        return hire(*std::ranges::find(staff, image, &EmployeeRow::image_id), room);
    }
    // A patient that has got as far as this step already, at the gate.
    hospital::Id patientAt(int step, int disease, int model = 300000) {
        hospital::Patient record{.m = disease, .needs = {60, 60, 60}, .p1 = step, .was_at_desk = true};
        record.z = Land::home;
        return restorePatient(hospital, model, record);
    }
    // So many seconds pass; what has happened in them.
    std::vector<hospital::Happening> pass(int seconds) {
        hospital.happenings.clear();
        for (int step = 0; step < 60 * seconds; ++step) hospital.step();
        return std::exchange(hospital.happenings, {});
    }

 private:
    static engine::TileMap read(const std::string& file) {
        return engine::readTileMap(*engine::readFile(file), file).value();
    }
    // Reading them takes longer than most cases live: once is enough for all.
    static bool haveTables() {
        static const bool loaded = (loadTables(GAME_RESOURCES "/data"), true);
        return loaded;
    }
    bool tables_ = haveTables();
    Tiles ground_ = readGround(GAME_RESOURCES);
    std::vector<std::pair<hospital::Id, hospital::RoomPlan>> plans_;
    Walkways walkways_{read(GAME_RESOURCES "/map/main.tmx")};

 public:
    hospital::Hospital hospital;
};

// Of all happenings those of one kind.
template <class Kind>
std::vector<Kind> only(const std::vector<hospital::Happening>& happenings) {
    std::vector<Kind> found;
    for (const auto& one : happenings) {
        if (const Kind* kind = std::get_if<Kind>(&one)) found.push_back(*kind);
    }
    return found;
}

// Who comes within three minutes while these are in the house, in so many games: it has rooms to diagnose, a
// pharmacy and one for injections.
struct InTheHouse {
    int number, step, disease;
};
inline std::vector<hospital::Arrived> arrivalsBeside(const InTheHouse& patients, int level,
                                                     std::uint64_t games) {
    std::vector<hospital::Arrived> all;
    for (std::uint64_t seed = 1; seed <= games; ++seed) {
        SmallHospital small(seed);
        small.hospital.conditions.level = level;
        small.build(100, {30, 44});
        small.build(101, {18, 44});
        small.build(102, {40, 44});
        small.build(200, {18, 30});
        small.build(201, {30, 30});
        for (int patient = 0; patient < patients.number; ++patient)
            small.patientAt(patients.step, patients.disease);
        hospital::openArrivals(small.hospital, hospital::Hospital::normal);
        for (const auto& one : only<hospital::Arrived>(small.pass(170))) all.push_back(one);
    }
    return all;
}
