#include "evening/plan.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <iterator>
#include <limits>
#include <span>
#include <vector>

#include "app/hospital_info.h"
#include "app/map/tile_mgr.h"
#include "data/device_types.h"
#include "data/devices.h"
#include "data/map/doorways.h"
#include "data/map/placement.h"
#include "data/prices.h"

namespace {

constexpr int usual_room = 100;

// Flowers look over the hospital's name, and stand on both sides of the way in.
bool isFlowerBed(Tile tile) {
    constexpr TileRect along_name{{16, 32}, {2, 10}};
    constexpr Tile at_gate[] = {{16, 43}, {16, 48}};
    return along_name.contains(tile) || std::ranges::count(at_gate, tile) > 0;
}

// A room will stand there, or have its door. On the first land, the ways between rooms are for two people and
// for nothing else.
bool isKept(TileRect there) {
    if (Tiles::getInstance().getLandID(there.start) == Land::home && !overlap(there, court)) return true;
    for (const std::span<const Plot> plots : all_plots) {
        for (const Plot& plot : plots) {
            const TileRect room{plot.start, plot_size};
            const TileRect front = doorwayOf(usual_room, room, plot.door).front;
            if (overlap(there, room) || overlap(there, widened(front, free_around_doors))) return true;
        }
    }
    return std::ranges::any_of(desk_places, [there](Tile desk) {
        // With those who stand in line there. Nothing leans on it.
        constexpr int line = 4, side = 4;
        return overlap(there, {desk - Tile{line, 1}, {line + side + 1, side + 2}});
    });
}

// Along a wall, a plant, a seat, something to drink, a seat and something else stand side by side; then it
// begins anew. So one sees whoever sits there from head to foot.
constexpr DeviceKind group[] = {DeviceKind::plant, DeviceKind::seat, DeviceKind::drinks, DeviceKind::seat,
                                DeviceKind::none};

bool isInTurn(DeviceKind kind, Tile tile) {
    const DeviceKind turn = group[static_cast<std::size_t>(tile.x + tile.y) % std::size(group)];
    return turn == kind ||
           (turn == DeviceKind::none && kind != DeviceKind::plant && kind != DeviceKind::seat);
}

// Nothing stands alone before a long wall.
bool hasCompany(Tile tile) {
    return std::ranges::any_of(std::array<Tile, 4>{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}}, [tile](Tile way) {
        const TileRect beside{tile + way, {1, 1}};
        return isFlowerBed(beside.start) || (!isKept(beside) && standsAside(Tiles::getInstance(), beside));
    });
}

// How little a place suits; nothing where it mustn't stand.
std::optional<int> drawbackOf(DeviceKind kind, TileRect there) {
    constexpr int second_best = 10'000;
    const Tiles& ground = Tiles::getInstance();
    const bool is_small = there.size == Tile{1, 1};
    if (is_small && isFlowerBed(there.start)) {
        // Where no other place is left, heaters stand among them, behind.
        const bool is_for_heater = there.start.x == 17 && there.start.y % 2 == 1;
        if (kind != (is_for_heater ? DeviceKind::heater : DeviceKind::plant)) return std::nullopt;
        return is_for_heater ? second_best : 0;
    }
    if (isKept(there) || !standsAside(ground, there)) return std::nullopt;
    const bool is_hidden = isHidden(ground, there);
    if (kind == DeviceKind::heater && is_hidden) return 0;
    if (is_hidden) return kind == DeviceKind::seat ? std::nullopt : std::optional(second_best);
    if (is_small && (!isInTurn(kind, there.start) || !hasCompany(there.start))) return std::nullopt;
    return kind == DeviceKind::heater ? second_best : 0;
}

}  // namespace

int squaredDistance(Tile one, Tile other) {
    const Tile way = other - one;
    return way.x * way.x + way.y * way.y;
}

std::optional<Tile> placeForDevice(DeviceKind kind, Tile size, Tile near) {
    const Tiles& ground = Tiles::getInstance();
    std::optional<Tile> best;
    int least = std::numeric_limits<int>::max();
    for (const Tile tile : ground.area()) {
        const TileRect there{tile, size};
        if (squaredDistance(tile, near) >= least || !isWalkable(ground.getTileType(tile))) continue;
        const auto drawback = drawbackOf(kind, there);
        if (!drawback || squaredDistance(tile, near) + *drawback >= least || isBlocked(ground, there))
            continue;
        best = tile;
        least = squaredDistance(tile, near) + *drawback;
    }
    return best;
}

const DeviceRow* deviceFor(DeviceKind kind, Tile place) {
    const auto& hospital = HospitalInfo::getInstance();
    std::vector<const DeviceRow*> all;
    for (const DeviceRow& row : DeviceRow::all()) {
        if (deviceForSale(row.id) && row.kind() == kind && row.unlock_lv <= hospital.getLevel() &&
            !priceIn(row.item, 1).gems && footprintOfDevice(row.id, {}).size == Tile{1, 1})
            all.push_back(&row);
    }
    if (all.empty()) return nullptr;
    std::ranges::sort(all, {}, &DeviceRow::need_money);
    constexpr int little = 50;  // of what is in the purse
    while (all.size() > 1 && all.back()->need_money > hospital.getCoins() / little) all.pop_back();
    return all[static_cast<std::size_t>(place.x + place.y) / std::size(group) % all.size()];
}

std::optional<Furnishing> nextOrnament() {
    constexpr int enough = 50'000;
    if (HospitalInfo::getInstance().getCoins() < enough) return std::nullopt;
    std::optional<Furnishing> next;
    int least = std::numeric_limits<int>::max();
    for (const DeviceKind kind : {DeviceKind::plant, DeviceKind::seat}) {
        const auto place = placeForDevice(kind, {1, 1}, lobby.start);
        const int far = place ? squaredDistance(*place, lobby.start) : least;
        const auto* const type = far < least && !isHidden(Tiles::getInstance(), {*place, {1, 1}})
                                     ? deviceFor(kind, *place)
                                     : nullptr;
        if (!type) continue;
        next = {type, *place};
        least = far;
    }
    return next;
}
