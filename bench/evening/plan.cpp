#include "evening/plan.h"

#include <algorithm>
#include <cstddef>
#include <cstdlib>
#include <iterator>
#include <limits>
#include <vector>

#include "app/devices/device_mgr.h"
#include "app/hospital_info.h"
#include "app/map/tile_mgr.h"
#include "app/rooms/room_mgr.h"
#include "data/device_types.h"
#include "data/devices.h"
#include "data/map/doorways.h"
#include "data/map/placement.h"
#include "data/prices.h"
#include "data/rooms.h"

namespace {

constexpr int usual_room = 100;

// What stands in the court: plants at the gate and along the way in, on both sides of it, with benches beside
// them; a resting place at the far end; and flowers that look over the hospital's name.
constexpr struct Pair {
    Tile one, other;
    DeviceKind kind;
} pairs_in_court[] = {{{16, 43}, {16, 48}, DeviceKind::plant}, {{25, 43}, {25, 49}, DeviceKind::plant},
                      {{16, 42}, {16, 49}, DeviceKind::seat},  {{24, 43}, {24, 49}, DeviceKind::plant},
                      {{18, 33}, {18, 36}, DeviceKind::seat},  {{18, 32}, {18, 37}, DeviceKind::plant},
                      {{18, 34}, {18, 35}, DeviceKind::seat},  {{23, 43}, {23, 49}, DeviceKind::plant},
                      {{16, 50}, {16, 53}, DeviceKind::plant}, {{16, 51}, {16, 52}, DeviceKind::seat},
                      {{16, 41}, {16, 40}, DeviceKind::plant}, {{16, 39}, {16, 38}, DeviceKind::plant},
                      {{16, 37}, {16, 36}, DeviceKind::plant}, {{16, 35}, {16, 34}, DeviceKind::plant},
                      {{16, 33}, {16, 32}, DeviceKind::plant}};

const Pair* pairInCourt(Tile tile) {
    const auto* const pair = std::ranges::find_if(
        pairs_in_court, [&](const Pair& pair) { return tile == pair.one || tile == pair.other; });
    return pair == std::end(pairs_in_court) ? nullptr : pair;
}

enum class Setting { none, before_wall, behind_wall };

bool consistsOf(TileRect area, bool (*suits)(TileType type)) {
    for (const Tile tile : area) {
        if (!suits(Tiles::getInstance().getTileType(tile))) return false;
    }
    return true;
}

// Rooms hide what stands behind them, towards the top of the screen.
Setting settingOf(TileRect there) {
    constexpr int way = 2;
    const auto [start, size] = there;
    const struct {
        TileRect wall, way;
        Setting setting;
    } sides[] = {
        {{start + Tile{size.x, 0}, {1, size.y}}, {start - Tile{way, 0}, {way, size.y}}, Setting::before_wall},
        {{start + Tile{0, size.y}, {size.x, 1}}, {start - Tile{0, way}, {size.x, way}}, Setting::before_wall},
        {{start - Tile{1, 0}, {1, size.y}}, {start + Tile{size.x, 0}, {way, size.y}}, Setting::behind_wall},
        {{start - Tile{0, 1}, {size.x, 1}}, {start + Tile{0, size.y}, {size.x, way}}, Setting::behind_wall}};
    for (const auto& side : sides) {
        // A desk hides nothing.
        if (!overlap(side.wall, middle_of_court) &&
            consistsOf(side.wall, [](TileType type) { return type == TileType::room; }) &&
            consistsOf(side.way, isWalkable))
            return side.setting;
    }
    return Setting::none;
}

// A room will stand there, or have its door. On the first land, the ways between rooms are for two people and
// for nothing else.
bool isKept(TileRect there) {
    if (Tiles::getInstance().getLandID(there.start) == Land::home && !overlap(there, court)) return true;
    for (const std::span<const Plot> plots : all_plots) {
        for (const Plot& plot : plots) {
            const TileRect room{plot.start, plot_size};
            if (overlap(there, room) || overlap(there, doorwayOf(usual_room, room, plot.door).front))
                return true;
        }
    }
    return overlap(there, middle_of_court) || std::ranges::any_of(desk_places, [there](Tile desk) {
               // With those who stand in line there.
               constexpr int line = 6, side = 4;
               return overlap(there, {desk - Tile{line, 1}, {line + side, side + 1}});
           });
}

// What would stand on the other side of the door, or of the gate.
std::optional<Tile> counterpartOf(Tile tile) {
    if (const auto* const pair = pairInCourt(tile)) return tile == pair->one ? pair->other : pair->one;
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        const Side side = room->getRoomDoor();
        if (side == Side::none || isReception(room->getRoomType())) continue;
        const Tile door = doorwayOf(room->getRoomType(), room->footprint(), side).enter;
        const Tile way = tile - door;
        const bool runs_along_x = side == Side::left || side == Side::right;
        const int aside = std::abs(runs_along_x ? way.x : way.y);
        if ((runs_along_x ? way.y : way.x) == 0 && (aside == 3 || aside == 4)) return door - way;
    }
    return std::nullopt;
}

const DeviceRow* deviceOn(Tile tile) {
    for (const auto& [id, device] : DeviceMgr::getInstance().getAllDevices()) {
        if (device->footprint().contains(tile)) return DeviceRow::get(device->getDeviceType());
    }
    return nullptr;
}

bool couldStand(Tile tile) {
    const TileRect there{tile, {1, 1}};
    return pairInCourt(tile) || (!isKept(there) && settingOf(there) != Setting::none);
}

// How little a place suits; nothing where it mustn't stand.
std::optional<int> drawbackOf(DeviceKind kind, TileRect there) {
    constexpr int elsewhere = 10'000, last = 20'000;
    const bool is_small = there.size == Tile{1, 1};
    const bool is_plain = kind == DeviceKind::heater;
    if (const auto* const pair = is_small ? pairInCourt(there.start) : nullptr)
        return pair->kind == kind ? std::optional(0) : std::nullopt;
    if (isKept(there)) return std::nullopt;
    const Setting setting = settingOf(there);
    if (setting == Setting::none) return std::nullopt;
    if (is_plain || !is_small) return (setting == Setting::behind_wall) == is_plain ? 0 : elsewhere;
    const auto counterpart = counterpartOf(there.start);
    if (!counterpart) return setting == Setting::behind_wall ? elsewhere : last;
    const auto* const other = deviceOn(*counterpart);
    return (other ? other->kind() == kind : couldStand(*counterpart)) ? 0 : last;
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
    const auto counterpart = counterpartOf(place);
    const auto* const other = counterpart ? deviceOn(*counterpart) : nullptr;
    if (other && other->kind() == kind && deviceForSale(other->id) && !priceIn(other->item, 1).gems)
        return other;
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
    return all[static_cast<std::size_t>(place.x + place.y) % all.size()];
}

std::optional<Furnishing> nextOrnament() {
    constexpr int enough = 50'000;
    if (HospitalInfo::getInstance().getCoins() < enough) return std::nullopt;
    const auto isFree = [](Tile place) {
        return couldStand(place) && !isBlocked(Tiles::getInstance(), {place, {1, 1}});
    };
    for (const auto& [id, device] : DeviceMgr::getInstance().getAllDevices()) {
        const auto* const type = deviceForSale(device->getDeviceType());
        if (!type || type->kind() == DeviceKind::heater || priceIn(type->item, 1).gems ||
            device->footprint().size != Tile{1, 1})
            continue;
        const auto place = counterpartOf(device->getDevicePos());
        if (place && isFree(*place)) return Furnishing{type, *place};
    }
    const auto offer = [&](DeviceKind kind, Tile place) -> std::optional<Furnishing> {
        const DeviceRow* const type = isFree(place) ? deviceFor(kind, place) : nullptr;
        return type ? std::optional(Furnishing{type, place}) : std::nullopt;
    };
    for (const Pair& pair : pairs_in_court) {
        if (const auto missing = offer(pair.kind, pair.one)) return missing;
    }
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        const Side side = room->getRoomDoor();
        if (side == Side::none || isReception(room->getRoomType())) continue;
        const Tile door = doorwayOf(room->getRoomType(), room->footprint(), side).enter;
        const Tile along = side == Side::left || side == Side::right ? Tile{1, 0} : Tile{0, 1};
        const Tile near = door - along - along - along;
        if (const auto plant = offer(DeviceKind::plant, near)) return plant;
        if (const auto seat = offer(DeviceKind::seat, near - along)) return seat;
    }
    return std::nullopt;
}
