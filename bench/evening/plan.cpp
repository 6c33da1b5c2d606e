/*
 * Decides where furniture goes and which model to take, but neither places nor pays for anything
 * itself. A layout of small groups is worked out once, on a ground with every land unlocked and a
 * room on each plot, so that things put up early don't stand in the way of later rooms. Penalties
 * drawn from that layout are added to squared distances, and the tile of the live map with the
 * lowest sum wins. The two functions at the end join this with level and coins, and return nothing
 * when no purchase fits.
 */
#include "evening/plan.h"

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <limits>
#include <set>
#include <span>
#include <utility>
#include <vector>

#include "app/devices/device_mgr.h"
#include "app/hospital_info.h"
#include "app/map/tile_mgr.h"
#include "data/device_types.h"
#include "data/devices.h"
#include "data/map/doorways.h"
#include "data/map/ground.h"
#include "data/map/making_way.h"
#include "data/map/placement.h"
#include "data/prices.h"
#include "data/progress.h"

namespace {

// The doorways kept free and the rooms stood on the full ground both use this one, so they agree
// with each other.
constexpr int usual_room = 100;

// Flowers look over the hospital's name, in one row: behind it, people stand in line. Others stand on both
// sides of the way in.
bool isFlowerBed(Tile tile) {
    constexpr TileRect along_name{{16, 32}, {1, 10}};
    constexpr Tile at_gate[] = {{16, 43}, {16, 48}};
    return along_name.contains(tile) || std::ranges::count(at_gate, tile) > 0;
}

// A room will stand there, or have its door. On the first land, the ways between rooms are for two people and
// for nothing else.
bool isKept(TileRect there) {
    // The land is judged by the first tile alone. On the home land, only what touches the court
    // goes on to the tests below.
    if (Tiles::getInstance().getLandID(there.start) == Land::home && !overlap(there, court)) return true;
    for (const std::span<const Plot> plots : all_plots) {
        for (const Plot& plot : plots) {
            const TileRect room{plot.start, plot_size};
            const TileRect front = doorwayOf(usual_room, room, plot.door).front;
            if (overlap(there, room) || overlap(there, widened(front, free_around_doors))) return true;
        }
    }
    return std::ranges::any_of(desk_places, [there](Tile desk) {
        // Nothing leans on it.
        constexpr int side = 4;
        return overlap(there, lineGroundOf(desk)) || overlap(there, widened({desk, {side, side}}, 1));
    });
}

// What stands side by side along a wall, from one end to the other. Where it is shorter, the last ones are
// left out. So one sees whoever sits there from head to foot.
constexpr std::size_t longest_group = 5, shortest_group = 3, gap = 2;
// A row of three takes the first three of its line: from the first line plant, seat, seat.
constexpr DeviceKind groups[][longest_group] = {
    {DeviceKind::plant, DeviceKind::seat, DeviceKind::seat, DeviceKind::plant, DeviceKind::heater},
    {DeviceKind::drinks, DeviceKind::seat, DeviceKind::plant, DeviceKind::seat, DeviceKind::heater},
    {DeviceKind::plant, DeviceKind::heater, DeviceKind::plant, DeviceKind::seat, DeviceKind::seat},
    {DeviceKind::seat, DeviceKind::plant, DeviceKind::seat, DeviceKind::drinks, DeviceKind::plant},
    {DeviceKind::heater, DeviceKind::seat, DeviceKind::plant, DeviceKind::plant, DeviceKind::seat},
};

// The group is a running number over the whole layout, not an index into the table above; whoever
// uses it takes the remainder.
struct Spot {
    Tile tile;
    DeviceKind kind;
    std::size_t group;
};

// The hospital as it will be, with a room on every plot.
Tiles fullGround() {
    Tiles ground = readGround(GAME_RESOURCES);
    for (const LandRow& land : LandRow::all()) ground.unlockLand(static_cast<Land>(land.id));
    for (const std::span<const Plot> plots : all_plots) {
        for (const Plot& plot : plots) stand(ground, {usual_room, {plot.start, plot_size}, plot.door});
    }
    return ground;
}

// Where a thing has its place for good, in groups with some air between them.
std::vector<Spot> composeGroups() {
    const Tiles ground = fullGround();
    std::vector<Spot> spots;
    std::set<std::pair<int, int>> used;
    // The ground here is the finished one, but isKept asks the live map for the land.
    const auto suits = [&](Tile tile) {
        const TileRect there{tile, {1, 1}};
        return !used.contains({tile.x, tile.y}) && isWalkable(ground.getTileType(tile)) &&
               !isFlowerBed(tile) && !isKept(there) && !isHidden(ground, there) && standsAside(ground, there);
    };
    std::size_t group = 0;
    for (const Tile start : ground.area()) {
        std::vector<Tile> row;
        // Both directions are tried from the same tile and the longer row wins; if they are equal,
        // the first direction stays.
        for (const Tile way : {Tile{1, 0}, Tile{0, 1}}) {
            std::vector<Tile> other;
            for (Tile tile = start; other.size() < longest_group && suits(tile); tile = tile + way)
                other.push_back(tile);
            if (other.size() > row.size()) row = std::move(other);
        }
        // Too short a row marks nothing as used and takes no number, so its tiles remain free for
        // a row that starts elsewhere.
        if (row.size() < shortest_group) continue;
        for (std::size_t place = 0; place < row.size(); ++place)
            spots.push_back({row[place], groups[group % std::size(groups)][place], group});
        ++group;
        // This keeps groups apart. Of ten free tiles in a line, visited in order, 0 to 4 make a
        // group, 5 and 6 stay empty, and 7 to 9 make the next.
        for (const Tile tile : row) {
            for (const Tile beside : widened({tile, {1, 1}}, gap)) used.emplace(beside.x, beside.y);
        }
    }
    return spots;
}

const std::vector<Spot>& spots() {
    // Composed at the first call and never changed after, so pointers to its elements stay valid
    // and group numbers stay the same.
    static const std::vector<Spot> all = composeGroups();
    return all;
}

const Spot* spotAt(Tile tile) {
    const auto found = std::ranges::find(spots(), tile, &Spot::tile);
    return found == spots().end() ? nullptr : &*found;
}

// How little a place suits; nothing where it mustn't stand.
std::optional<int> drawbackOf(DeviceKind kind, TileRect there) {
    // Nobody freezes for the sake of beauty.
    constexpr int second_best = 10'000, anywhere = 50'000;
    // These figures are added to a squared distance: second_best weighs as much as standing 100
    // tiles away, anywhere as much as about 223.
    const Tiles& ground = Tiles::getInstance();
    const bool is_small = there.size == Tile{1, 1};
    // This comes before isKept, so a flower bed is open to plants even where the ground is
    // otherwise kept.
    if (is_small && isFlowerBed(there.start))
        return kind == DeviceKind::plant ? std::optional(0) : std::nullopt;
    if (isKept(there) || !standsAside(ground, there)) return std::nullopt;
    // A planned tile is barred to other small kinds, not just made dearer, or a wrong piece would
    // spoil the group.
    if (const Spot* const spot = is_small ? spotAt(there.start) : nullptr)
        return spot->kind == kind ? std::optional(0) : std::nullopt;
    const bool is_hidden = isHidden(ground, there);
    if (!is_small) {
        const bool is_in_group =
            std::ranges::any_of(spots(), [there](const Spot& spot) { return there.contains(spot.tile); });
        return is_hidden || is_in_group ? second_best : 0;
    }
    // Nobody sees more of it than its top: one here and one there.
    constexpr int far_apart = 3;
    // Tile (4, 5) has the sum 9 and is in turn, (4, 6) is not. Seats never get the better figure
    // here, hidden or not.
    const bool is_in_turn = (there.start.x + there.start.y) % far_apart == 0;
    return is_hidden && is_in_turn && kind != DeviceKind::seat ? second_best : anywhere;
}

}  // namespace

int squaredDistance(Tile one, Tile other) {
    const Tile way = other - one;
    return way.x * way.x + way.y * way.y;
}

// A planned tile 20 away costs 400 and so beats an unplanned one next door at 50,001. Among
// equals, the first one found stays.
std::optional<Tile> placeForDevice(DeviceKind kind, Tile size, Tile near) {
    const Tiles& ground = Tiles::getInstance();
    std::optional<Tile> best;
    int least = std::numeric_limits<int>::max();
    for (const Tile tile : ground.area()) {
        const TileRect there{tile, size};
        // A drawback is never negative, so a tile whose distance alone reaches the least can't
        // win; this spares the walk through all plots.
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
    // People stand in line behind it: the cheapest are the lowest.
    if (isFlowerBed(place)) return all.front();
    // With 80,000 coins, models above 10,000 are dropped from the dear end. The last one stays
    // even if it costs more, so a result doesn't prove that there is money for it.
    constexpr int little = 8;  // of what is in the purse
    while (all.size() > 1 && all.back()->need_money > hospital.getCoins() / little) all.pop_back();
    const Spot* const spot = spotAt(place);
    // Things of one kind in the same group get the same model, as long as level and coins leave
    // the list alone. With three models, group 4 takes index 1.
    return all[(spot ? spot->group : static_cast<std::size_t>(place.x + place.y) / longest_group) %
               all.size()];
}

// Picks the dearest model larger than one tile that isn't owned yet and costs at most a tenth of
// the coins. Only that one is tried: if it finds no place, the answer is nothing.
std::optional<Furnishing> nextCentrepiece() {
    constexpr int little = 10;
    const Tiles& ground = Tiles::getInstance();
    std::set<int> owned;
    std::set<Land> has_one;
    for (const auto& [id, device] : DeviceMgr::getInstance().getAllDevices()) {
        owned.insert(device->getDeviceType());
        if (device->footprint().size != Tile{1, 1}) has_one.insert(ground.getLandID(device->getDevicePos()));
    }
    const DeviceRow* best = nullptr;
    for (const DeviceRow& row : DeviceRow::all()) {
        if (deviceForSale(row.id) && row.id != statue_device && !owned.contains(row.id) &&
            row.unlock_lv <= HospitalInfo::getInstance().getLevel() && !priceIn(row.item, 1).gems &&
            footprintOfDevice(row.id, {}).size != Tile{1, 1} &&
            row.need_money <= HospitalInfo::getInstance().getCoins() / little &&
            (!best || row.need_money > best->need_money))
            best = &row;
    }
    if (!best) return std::nullopt;
    for (const Spot& spot : spots()) {
        const Land land = ground.getLandID(spot.tile);
        // The insertion does two things: it passes over lands that have a large piece, and lets
        // each other land be tried once only, from its first spot.
        if (ground.isLandLocked(spot.tile) || !has_one.insert(land).second) continue;
        const auto place = placeForDevice(best->kind(), footprintOfDevice(best->id, {}).size, spot.tile);
        // The search covers the whole map and accepts hidden places at a price, so the result may
        // lie on another land or out of sight; both are refused here.
        if (place && ground.getLandID(*place) == land &&
            !isHidden(ground, footprintOfDevice(best->id, *place)))
            return Furnishing{best, *place};
    }
    return std::nullopt;
}

std::optional<Furnishing> nextOrnament() {
    constexpr int enough = 50'000;
    if (HospitalInfo::getInstance().getCoins() < enough) return std::nullopt;
    std::optional<Furnishing> next;
    int least = std::numeric_limits<int>::max();
    for (const DeviceKind kind :
         {DeviceKind::plant, DeviceKind::seat, DeviceKind::heater, DeviceKind::drinks}) {
        const auto place = placeForDevice(kind, {1, 1}, lobby.start);
        // Without a place, far equals least, so the comparison below fails before the empty place
        // is read.
        const int far = place ? squaredDistance(*place, lobby.start) : least;
        // The search may also come back with an unplanned tile; only planned spots and flower beds
        // are furnished.
        const auto* const type =
            far < least && (spotAt(*place) || isFlowerBed(*place)) ? deviceFor(kind, *place) : nullptr;
        if (!type) continue;
        next = {type, *place};
        least = far;
    }
    return next;
}
