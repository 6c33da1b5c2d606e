/*
 * Goes through all plots again and again, and brings what lies on their floor in line with what is
 * built there. Each plot has its place in plots_ by its running number, home plots first, and
 * look() compares the handles kept there with what is wanted now. The plots of one land must stand
 * together in the tables, because the count of planned rooms starts anew whenever the land
 * changes.
 */
#include "app/map/chalk_plans.h"

#include <cstddef>
#include <string>
#include <vector>

#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "data/map/tiles.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"

namespace {

constexpr double look_again = 0.4, comes = 0.8;
constexpr int room_tiles = 10;
// In each land, the next rooms are planned, and the rest of its floor is calm.
constexpr int planned = 4;
// So many there are of each.
constexpr std::size_t kinds = 6, things_left = 9;

// A single tile that is locked, or has a room or a device on it, among the 100 is enough to say
// no.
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

// Comes softly, as large as the ground of the room.
engine::Handle<> lay(const Plot& plot, const std::vector<std::string>& pieces) {
    const auto& tiles = TileMgr::getInstance();
    auto& on_floor = MapMgr::getInstance().getMap()->add<engine::Node>();
    on_floor.setZ(on_the_ground::lies);
    // Passed on to the pieces, so that the fade below takes in all of them together.
    on_floor.setOpacityPassedOn(true);
    on_floor.setPosition(tiles.tileToPixel(plot.start) - engine::Point{0, tiles.getTileSize().height / 2});
    for (const std::string& piece : pieces)
        on_floor.add<engine::Sprite>("#plan_" + piece).setAnchor({0.5f, 0});
    on_floor.setOpacity(0);
    on_floor.run(engine::fadeIn(comes));
    return on_floor;
}

}  // namespace

void ChalkPlans::begin() {
    engine::spriteFrames().load("map/unbuilt.sheet");
    looking_ = engine::scheduler().every(look_again, [this] { look(); });
}

void ChalkPlans::look() {
    // Without a map there is nothing to lay on; the next look tries again.
    if (!MapMgr::getInstance().getMap()) return;
    std::size_t number = 0;
    Land land = Land::none;
    int found = 0;
    bool has_next = false;
    const auto lookAt = [&](const Plot& plot) {
        if (const Land here = Tiles::getInstance().getLandID(plot.start); here != land) {
            land = here;
            found = 0;
        }
        auto& [plan, things, flags] = plots_[number];
        // The order matters: is_next must see found before it is raised, and only bare plots raise
        // it. With six bare plots in a land, found is 0 to 3 for the first four, which get plans,
        // and 4 for the fifth and sixth, which get none.
        const bool bare = isBare(plot.start), is_next = bare && !found && !has_next,
                   wanted = bare && found++ < planned;
        // Never reset within a look, so one plot at most has flags across all lands.
        has_next |= is_next;
        if (plan && !wanted) plan->remove();
        if (flags && !is_next) flags->remove();
        if (things && !bare) things->remove();
        if (!plan && wanted) {
            // Taken from the number, not by chance, so a plot gets the same plan each time: plot 0
            // has kind 1, plot 5 kind 6, and plot 6 kind 1 again.
            const std::string kind = std::to_string(number % kinds + 1);
            plan = lay(plot, {"walls_" + kind, "door_" + std::string(1, static_cast<char>(plot.door)),
                              "sign_" + kind});
        }
        if (!flags && is_next) flags = lay(plot, {"flags"});
        if (!things && bare) things = lay(plot, {"left_" + std::to_string(number % things_left + 1)});
        // Counts plots with nothing on them too, or the later ones would get their neighbours'
        // handles.
        ++number;
    };
    for (const Plot& plot : home_plots) lookAt(plot);
    for (const Plot& plot : later_plots) lookAt(plot);
}
