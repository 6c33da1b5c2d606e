#include "app/map/chalk_plans.h"

#include <cstddef>
#include <string>

#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "data/map/tiles.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"

namespace {

constexpr double look_again = 0.4, drawn_in = 0.8;
constexpr int chalk_z = 1, room_tiles = 10;
// In each land, the next rooms are planned, and the rest of its floor is calm.
constexpr int planned = 4;
// So many signs and things there are; something lies on every other plan.
constexpr std::size_t signs = 6, things_left = 4;

bool isBare(Tile start) {
    const Tiles& tiles = Tiles::getInstance();
    for (int x = 0; x < room_tiles; ++x) {
        for (int y = 0; y < room_tiles; ++y) {
            const Tile tile = start + Tile{x, y};
            const TileType type = tiles.getTileType(tile);
            if (tiles.isLandLocked(tile) || type == TileType::room || type == TileType::device) return false;
        }
    }
    return true;
}

engine::Node& draw(const Plot& plot, std::size_t number) {
    const auto& tiles = TileMgr::getInstance();
    auto& plan = MapMgr::getInstance().getMap()->add<engine::Node>();
    plan.setZ(chalk_z);
    plan.setOpacityPassedOn(true);
    plan.setPosition(tiles.tileToPixel(plot.start) - engine::Point{0, tiles.getTileSize().height / 2});
    const auto add = [&](const std::string& piece) {
        plan.add<engine::Sprite>("#plan_" + piece).setAnchor({0.5f, 0});
    };
    add("walls");
    add("door_" + std::string(1, static_cast<char>(plot.door)));
    add("sign_" + std::to_string(number % signs + 1));
    if (number % 2 == 0) add("left_" + std::to_string(number / 2 % things_left + 1));
    plan.setOpacity(0);
    plan.run(engine::fadeIn(drawn_in));
    return plan;
}

}  // namespace

void ChalkPlans::begin() {
    engine::spriteFrames().load("map/unbuilt.sheet");
    looking_ = engine::scheduler().every(look_again, [this] { look(); });
}

void ChalkPlans::look() {
    if (!MapMgr::getInstance().getMap()) return;
    std::size_t number = 0;
    Land land = Land::none;
    int found = 0;
    const auto lookAt = [&](const Plot& plot) {
        if (const Land here = Tiles::getInstance().getLandID(plot.start); here != land) {
            land = here;
            found = 0;
        }
        engine::Handle<>& plan = plans_[number];
        const bool wanted = isBare(plot.start) && found++ < planned;
        if (plan && !wanted) plan->remove();
        if (!plan && wanted) plan = draw(plot, number);
        ++number;
    };
    for (const Plot& plot : home_plots) lookAt(plot);
    for (const Plot& plot : later_plots) lookAt(plot);
}
