// How soon 300 devices stand, and what a frame costs while nobody uses them.
#include <string>

#include "app/application.h"
#include "app/devices/device_mgr.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "data/map/ground.h"
#include "data/map/placement.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "engine/stage.h"
#include "figure.h"
#include "framework/serialize.h"
#include "net/protoagent.h"
#include "shell/desktop.h"

namespace {

constexpr std::size_t many = 300;

// One of everything that the build menu sells, again and again.
Value furnished() {
    tiles ground = readGround(GAME_RESOURCES);
    for (const Land land : every_land) ground.unlockLand(land);
    std::vector<int> types;
    for (const vexa_table_shop& row : vexa_table_shop::get_all_data()) {
        if (deviceForSale(row.id)) types.push_back(row.id);
    }
    Value list = Value::table();
    for (const Tile tile : ground.area()) {
        const int type = types[list.size() % types.size()];
        const TileRect footprint = footprintOfDevice(type, tile);
        const TileRect around = {tile - Tile{1, 1}, footprint.size + Tile{2, 2}};
        if (list.size() == many || isBlocked(ground, around)) continue;
        for (const Tile taken : footprint) ground.setObjectType(taken, TileType::device);
        list.set(
            std::to_string(list.size() + 1),
            {{"tp", std::to_string(type)}, {"x", std::to_string(tile.x)}, {"y", std::to_string(tile.y)}});
    }
    return list;
}

}  // namespace

int main() {
    engine::Engine engine({.resources = {GAME_RESOURCES, GAME_ART}});
    loadTables(std::filesystem::path(GAME_RESOURCES) / "data");
    DesktopShell shell({});
    Application application(shell, {.messages = *proto::load(GAME_RESOURCES)});
    engine::stage().scene().adopt(MapMgr::getInstance().Init());
    TileMgr::getInstance().Init(MapMgr::getInstance().plan(), "", engine::random());
    while (!MapMgr::getInstance().getIsMapInitFinish()) engine.frame(1.0 / 60);
    const auto frame = [&] { engine.frame(1.0 / 60); };
    const double before = bestOf(10, 1000, frame);

    auto& devices = DeviceMgr::getInstance();
    const Value list = furnished();
    const auto start = Stopwatch::now();
    protoagent::getInstance().DispatchByName("device_list_resp", {{"dl", serialize(list)}});
    frame();
    const std::string all = std::to_string(devices.GetAllDevice().size()) + " devices";
    figure((all + " stand after").c_str(), milliseconds(start), "ms", 1000);
    figure("  what they add to a frame", bestOf(10, 1000, frame) - before, "ms", 0.01);
}
