/*
 * Runs the hospitals that the server leads itself. At the start, the number wanted is compared
 * with those that live here: surplus ones move out and missing ones move in. Afterwards, a task
 * that runs on behalf of a player lets them grow, by putting up a larger kept hospital and
 * furnishing it to the taste of its row. The neighbour table joins all this: it says which player
 * belongs to which row, since when, and the level reached so far, which is compared with the level
 * that is due.
 */
#include "server/neighbours.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "data/devices.h"
#include "data/neighbours.h"
#include "data/rooms.h"
#include "server/accounts.h"
#include "server/achievements.h"
#include "server/deeds.h"
#include "server/devices.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/kept_hospitals.h"
#include "server/likes.h"
#include "server/naming.h"
#include "server/rankings.h"
#include "server/rooms.h"
#include "server/union.h"

namespace server {
namespace {

using Row = NeighbourRow;

// Filled straight from the query in all(), so the fields keep the order of its columns.
struct Neighbour {
    int number;  // of its row
    PlayerId player;
    std::int64_t since;  // when it moved in
    int level;           // of the hospital that stands
};

// One level for each full span of row.days, up to row.top. With level 3, top 10 and 2 days a
// level, 5 days after moving in it is 3 + 2 = 5. A row without days stays at its level.
int levelNow(const Row& row, std::int64_t since, std::int64_t now) {
    if (row.days <= 0) return row.level;
    const std::int64_t grown = (now - since) / (std::int64_t{row.days} * seconds_a_day);
    return static_cast<int>(std::min<std::int64_t>(row.top, row.level + grown));
}

// --- The taste of whoever runs it.

// What stands in place of a plain device. It takes as much ground.
int chosen(const Row& row, const Device& device) {
    const auto* const plain = DeviceRow::get(device.type);
    switch (plain ? plain->kind() : DeviceKind::none) {
        case DeviceKind::plant:
            // The two plants alternate like the squares of a chessboard: a device at 3, 4 gets the
            // second one, its neighbour at 4, 4 the first.
            return row.plant[(device.x + device.y) % 2];
        case DeviceKind::seat:
            return row.seat;
        case DeviceKind::heater:
            return row.heater;
        case DeviceKind::drinks:
            return row.drinks;
        default:
            return device.type;
    }
}

// The loops work on copies, so each changed room or device has to be handed back to be kept.
void furnish(const Player& player, const Row& row) {
    for (Room room : roomsOf(player)) {
        const bool treats = room.type >= pharmacy && room.type < rest_room;
        room.wallpaper = row.wallpaper[treats ? 0 : 1];
        keepRoom(player, room);
    }
    for (Device device : devicesOf(player)) {
        const int type = chosen(row, device);
        // A type that doesn't exist, or needs ground of another size, is left out: the plain
        // device stays, and nothing overlaps.
        if (!DeviceRow::get(type) || device.footprint().size != footprintOfDevice(type, {}).size) continue;
        device.type = type;
        keepDevice(player, device);
    }
}

// What visitors have thought of it, before anybody was here to visit it.
int likesAt(const Row& row, int level) {
    // Between 3 and 13 for each level, depending on the row. Row 5 gets 3 + 35 % 11 = 5 a level,
    // so 20 at level 4, and none at level 0.
    return level * (3 + row.id * 7 % 11);
}

// --- Growing.

void grow(const Player& player, const Row& row, int from, int to, const KeptHospitals& kept) {
    const auto& all = kept.all();
    // Searched from the end, so the last of this run that isn't above the level wins; this counts
    // on larger ones coming later in the list. If there is none, nothing changes, not even the
    // stored level, and goOn() tries again.
    const auto reached = std::ranges::find_if(all.rbegin(), all.rend(), [&](const KeptHospital& hospital) {
        return hospital.run == row.run && hospital.level <= to;
    });
    if (reached == all.rend()) return;
    // These three are read before putUp() and given again after it, because the kept hospital
    // brings its own counts. Only the likes of the levels gained are added: from 3 to 5 at 5 a
    // level, that is 10.
    const auto likes = times(player, Deed::like_received) + likesAt(row, to) - likesAt(row, from);
    const auto contribution = held(player, Count::union_contribution);
    const auto union_quests = times(player, Deed::union_quest_done);
    kept.putUp(player, *reached);
    // What was done there on that day, they haven't done on this one.
    player.database.run("UPDATE deed SET today = 0 WHERE player = ?", player.id);
    furnish(player, row);
    did(player, Deed::like_received, likes, from_a_player);
    did(player, Deed::union_quest_done, union_quests);
    // The union still thinks as highly of them.
    const auto missing = contribution - held(player, Count::union_contribution);
    if (missing > 0) exchange(player, {{Count::union_contribution, missing}}, Reason::none);
    rank(player);
    // Stores the level that was due, though the hospital put up may be of a lower one. Otherwise
    // goOn() would put up the same one again and again.
    player.database.run("UPDATE neighbour SET level = ? WHERE player = ?", to, player.id);
}

void moveIn(World& world, const Row& row, const KeptHospitals& kept) {
    const Player player(world, newPlayer(world));
    setName(player, row.name);
    // The row must be there before grow(), which updates its level. It starts at 0, so one that
    // finds no fitting hospital now is still due to grow later.
    player.database.run("INSERT INTO neighbour VALUES (?, ?, ?, 0)", row.id, player.id, player.now);
    showFace(player, row.face);
    grow(player, row, 0, row.level, kept);
}

void moveOut(World& world, PlayerId player) {
    leave({world, player});
    world.database.run("DELETE FROM hospital WHERE player = ?", player);
    try {
        // The player's row goes in a transaction of its own, so a refusal there undoes nothing of
        // what was deleted before.
        Transaction own(world.database);
        world.database.run("DELETE FROM player WHERE id = ?", player);
        own.commit();
    } catch (const DatabaseError&) {
        // Somebody has banned them: their number stays on that list.
    }
}

std::vector<Neighbour> all(World& world) {
    return world.database.all<Neighbour>(
        "SELECT number, player, since, level FROM neighbour ORDER BY number");
}

// With 5 wanted and 1, 2 and 7 living here, 7 moves out and 3, 4 and 5 move in. The list is from
// before the moves, which does no harm: whoever moves out has a number above those that can move
// in.
void settle(World& world) {
    const auto there = all(world);
    for (const Neighbour& neighbour : there) {
        keepFromAccounts({world, neighbour.player});
        if (neighbour.number > world.neighbours) moveOut(world, neighbour.player);
    }
    std::vector<const Row*> new_ones;
    for (const Row& row : Row::all()) {
        if (row.id <= world.neighbours && !std::ranges::count(there, row.id, &Neighbour::number))
            new_ones.push_back(&row);
    }
    if (new_ones.empty()) return;
    const KeptHospitals kept(world);
    for (const Row* const row : new_ones) moveIn(world, *row, kept);
}

// While anybody is there to see it; a few at a time, so that nobody waits for them after a long pause.
void goOn(const Player& somebody) {
    int left = 3;
    for (const auto& [number, id, since, level] : all(somebody.world)) {
        const Row* const row = Row::get(number);
        const int now = row ? levelNow(*row, since, somebody.now) : 0;
        const auto isVisited = [&, id = id] {
            return std::ranges::any_of(somebody.world.online,
                                       [id](const auto& game) { return game.second.on_show == id; });
        };
        // One that somebody is looking at waits for a later turn, so its hospital isn't exchanged
        // before their eyes. A number without a row counts as level 0 and never grows.
        if (now <= level || isVisited()) continue;
        grow(Player(somebody.world, id), *row, level, now, KeptHospitals(somebody.world));
        if (--left == 0) return;
    }
}

const Feature neighbours({
    .name = "neighbours",
    .tables = {"CREATE TABLE neighbour (number INTEGER PRIMARY KEY,"
               " player INTEGER NOT NULL UNIQUE REFERENCES hospital ON DELETE CASCADE,"
               " since INTEGER NOT NULL, level INTEGER NOT NULL)"},
    .minute = goOn,
    .starts = settle,
});

}  // namespace

std::vector<PlayerId> neighbours(World& world) {
    return world.database.all<PlayerId>("SELECT player FROM neighbour ORDER BY player");
}

std::optional<PlayerId> neighbour(World& world, int number) {
    return world.database.first<PlayerId>("SELECT player FROM neighbour WHERE number = ?", number);
}

std::vector<PlayerId> neighboursBySize(World& world, std::int64_t time) {
    auto there = all(world);
    // Goes by the level due at that time, not by the stored one, which lags behind until goOn()
    // gets there. Equal ones stay in the order of their numbers, as the sort is stable.
    std::ranges::stable_sort(there, std::greater(), [time](const Neighbour& one) {
        const Row* const row = Row::get(one.number);
        return row ? levelNow(*row, one.since, time) : 0;
    });
    std::vector<PlayerId> players;
    std::ranges::transform(there, std::back_inserter(players), &Neighbour::player);
    return players;
}

// Uses the stored level, unlike neighboursBySize(). For level 10, those at 9 and 11 are equally
// near, and the lower number comes first.
std::vector<PlayerId> neighboursAround(World& world, int level, std::size_t most) {
    return world.database.all<PlayerId>(
        "SELECT player FROM neighbour ORDER BY abs(level - ?), number LIMIT ?", level, most);
}

}  // namespace server
