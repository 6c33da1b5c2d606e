/*
 * Covers the free plots of the map with plans of the rooms to come, leftover things, and flags on
 * the first plot. look runs again and again, compares what plans() says now with what floor_
 * remembers, and lays or removes only what differs. While the player holds a room of plot size,
 * each plan shows that room instead, pulses, and takes it to its plot on a tap. placesFor answers
 * from the same plans, so a suggested place agrees with them. begin has to run first, as it loads
 * the pictures and starts the looking.
 */
#include "app/rooms/floor_plans.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <iterator>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/placing/placing.h"
#include "app/rooms/room_mgr.h"
#include "data/map/tiles.h"
#include "data/rooms.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/tap.h"

namespace {

constexpr double look_again = 0.4, comes = 0.8, beat = 0.6;
// In each land, the next rooms are planned, and the rest of its floor is calm.
constexpr int planned = 4;
// Of what was left there.
constexpr std::size_t things_left = 9;

struct Plan {
    Plot plot;
    // 0 when there are more plots than rooms to come.
    int room_type;
};

// In the order in which they open, without those that the hospital has.
std::vector<int> roomsToCome() {
    const auto& rooms = RoomMgr::getInstance();
    const Room* const settles = rooms.carried();
    // A new room that only lacks its door already has its place, so it counts as there and its
    // plan goes to the next type.
    const int only_needs_door =
        settles && settles->getRoomStatus() == RoomStatus::choosingDoorNew ? settles->getRoomType() : 0;
    std::vector<const RoomTypeRow*> rows;
    for (const RoomTypeRow& row : RoomTypeRow::all()) {
        const bool is_there = rooms.getRoomCountByType(row.id) > 0 || row.id == only_needs_door;
        // Rooms of another size than a plot never get a plan.
        if (Tile{row.building_x, row.building_y} == plot_size && !is_there) rows.push_back(&row);
    }
    // Stable, so types that open at the same level keep the order of the table.
    std::ranges::stable_sort(rows, {}, &RoomTypeRow::unlock_lv);
    std::vector<int> types;
    for (const RoomTypeRow* const row : rows) types.push_back(row->id);
    return types;
}

// Each good place has the next of them, as long as there are any.
std::vector<Plan> plans() {
    std::vector<Plan> all;
    const std::vector<int> types = roomsToCome();
    auto type = types.begin();
    // Five plots and three types to come give the first three plots a type each and the last two
    // 0.
    for (const Plot& plot : goodPlots()) all.push_back({plot, type == types.end() ? 0 : *type++});
    return all;
}

// The room that the player could take elsewhere, if it is as large as a plan.
Room* roomInHand() {
    Room* const room = RoomMgr::getInstance().carried();
    // In the layout editor there is no such room, so the plans neither change to it nor invite a
    // tap.
    return room && room->isHeld() && room->footprint().size == plot_size && !app().isModify ? room : nullptr;
}

// As large as the ground of a room.
class Ground : public engine::Node {
 public:
    explicit Ground(const Plot& plot) {
        const auto& tiles = TileMgr::getInstance();
        const engine::Size tile = tiles.getTileSize();
        setSize(
            {tile.width * static_cast<float>(plot_size.x), tile.height * static_cast<float>(plot_size.y)});
        setAnchor({0.5f, 0});
        setZ(on_the_ground::lies);
        // The pictures are children of this node, and only so do they fade and pulse with it.
        setOpacityPassedOn(true);
        setPosition(tiles.tileToPixel(plot.start) - engine::Point{0, tile.height / 2});
    }
    // Its corners lie in the middle of its edges.
    bool hit(engine::Point local) const override {
        const engine::Size half{size().width / 2, size().height / 2};
        // On a ground of 200 by 100 the point (50, 25) gives 0.5 + 0.5 = 1 and just hits, while
        // (20, 10) gives 0.8 + 0.8 = 1.6 and lies outside the rhombus.
        return std::abs(local.x / half.width - 1) + std::abs(local.y / half.height - 1) <= 1;
    }
};

// Comes softly.
engine::Node& lay(const Plot& plot, const std::vector<std::string>& pieces) {
    auto& ground = MapMgr::getInstance().getMap()->add<Ground>(plot);
    for (const std::string& piece : pieces) {
        auto& sprite = ground.add<engine::Sprite>("#plan_" + piece);
        sprite.setAnchor({0.5f, 0});
        sprite.setPosition({ground.size().width / 2, 0});
    }
    ground.setOpacity(0);
    ground.run(engine::fadeIn(comes));
    return ground;
}

engine::Node& layPlan(const Plot& plot, int room_type, bool invites) {
    engine::Node& plan =
        lay(plot, {std::to_string(room_type), "door_" + std::string(1, static_cast<char>(plot.door))});
    if (!invites) return plan;
    plan.run(repeatForever(sequence(engine::fadeTo(beat, 255), engine::fadeTo(beat, 130))));
    plan.setSwallowsTouches(false);
    // The start is copied, as the plot is gone by the time of the tap. The hand is looked at again
    // too: since the last look the room may have been put down.
    engine::onTap(plan, [start = plot.start] {
        if (Room* const room = roomInHand()) room->carryTo(start);
    });
    return plan;
}

}  // namespace

std::vector<Tile> FloorPlans::placesFor(int room_type) {
    // Comes before the test for the editor, so a reception has its desk places there too.
    if (isReception(room_type)) return {std::begin(desk_places), std::end(desk_places)};
    if (app().isModify) return {};
    const std::vector<Plan> all = plans();
    // At most one place, and none for a type that has no plan, such as one already built. The
    // limit of planned doesn't count here, so the plot can be one where look draws no plan.
    const auto own = std::ranges::find(all, room_type, &Plan::room_type);
    return own == all.end() ? std::vector<Tile>() : std::vector{own->plot.start};
}

void FloorPlans::begin() {
    for (const char* const sheet : {"map/unbuilt.sheet", "map/plans.sheet"})
        engine::spriteFrames().load(sheet);
    looking_ = engine::scheduler().every(look_again, [this] { look(); });
}

void FloorPlans::look() {
    if (!MapMgr::getInstance().getMap()) return;
    const Room* const held = roomInHand();
    std::map<Land, int> in_land;
    // What lay there moves to before, and each plot that is still good takes its own pieces back.
    // Only pieces of plots that have dropped out are left for the loop at the end.
    std::map<Tile, OnFloor> before = std::exchange(floor_, {});
    bool is_next = true;
    for (const auto& [plot, next_type] : plans()) {
        // Counted up after the comparison, so the plots numbered 0 to 3 in each land are planned.
        const bool is_planned = in_land[Tiles::getInstance().getLandID(plot.start)]++ < planned;
        const int type = held ? held->getRoomType() : is_planned ? next_type : 0;
        OnFloor& here = floor_[plot.start] = std::exchange(before[plot.start], {});
        // Removed when the type changes or when the plan starts or stops inviting. The next line
        // counts on plan being empty after that, and lays the new one in the same look.
        if (here.plan && (here.room_type != type || here.invites != bool(held))) here.plan->remove();
        if (!here.plan && type) here.plan = layPlan(plot, type, held);
        here.room_type = type;
        here.invites = held;
        // The flags belong to the first plot alone and move on when another becomes the first.
        if (here.flags && !is_next) here.flags->remove();
        if (!here.flags && is_next) here.flags = lay(plot, {"flags"});
        // Taken from the place and not by chance, so a plot keeps its things from look to look:
        // start (12, 9) gives 21 % 9 = 3 and the picture left_4.
        const std::size_t number = static_cast<std::size_t>(plot.start.x + plot.start.y) % things_left;
        if (!here.things) here.things = lay(plot, {"left_" + std::to_string(number + 1)});
        is_next = false;
    }
    for (const auto& [start, gone] : before) {
        for (const auto& piece : {gone.plan, gone.things, gone.flags}) {
            if (piece) piece->remove();
        }
    }
}
