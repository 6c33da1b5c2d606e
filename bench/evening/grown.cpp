/*
 * Builds a hospital on disk by alternating runs of the game with SQL on its database. The first
 * run ends as soon as its rooms are counted, and the gathered changes go in as one string after
 * that game has returned. Beyond the kept levels a second run lets a player spend an evening
 * there. Two maps, seconds of work and number of rooms per kind, decide which room comes next.
 * Growth has to be worked out while the game stands, because it reads the live rooms and tiles.
 */
#include "evening/grown.h"

#include <sqlite3.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <iterator>
#include <limits>
#include <optional>
#include <vector>

#include "app/hospital_info.h"
#include "app/rooms/room_mgr.h"
#include "data/care_rules.h"
#include "data/map/plots.h"
#include "data/map/tiles.h"
#include "data/patients.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "engine/clock.h"
#include "evening/newcomer.h"
#include "play_game.h"

namespace {

// The kept hospitals end here.
constexpr int longest_played = 60;

constexpr int toilet = 302;

// No room takes more.
constexpr int plot_side = 10;

std::string text(int number) {
    return std::to_string(number);
}

// Climbs from 0 and stops at the first level that is missing or still locked, so later levels
// aren't looked at. The result can be 0, which is why callers that subtract one have to cope with
// -1.
int highestLevelOf(int room, int level) {
    int highest = 0;
    while (const auto* const next = nextRoomLevel(room, highest)) {
        if (next->unlock > level) break;
        ++highest;
    }
    return highest;
}

// Where they wait longest: a kind of which there is no room yet, or the one with the most to do.
int busiest(const Rooms& work, const Rooms& rooms) {
    const auto waiting = [&](const auto& kind) {
        const auto found = rooms.find(kind.first);
        return found == rooms.end() ? std::numeric_limits<double>::max()
                                    : static_cast<double>(kind.second) / found->second;
    };
    // Work must hold at least one kind, or this would read past its end. Among equals the lowest
    // kind wins, so missing kinds are built in the order of their numbers.
    return std::ranges::max_element(work, {}, waiting)->first;
}

// What has been built since the kept hospitals end: the lands that have opened are full of rooms. First comes
// one of each kind that was missing, then more of those where the patients of every day wait longest.
std::string growth(int level, Rooms& rooms) {
    Rooms work;
    for (int roll = 1; roll <= 100; ++roll) {
        const std::vector<int> kinds = arrivingKinds(level, initPatient(level), roll);
        // Each roll shares 600 patients among its kinds: three kinds get 200 each. A roll without
        // kinds skips the loop and with it the division by zero.
        for (const int kind : kinds) addWork(work, level, kind, 600 / static_cast<int>(kinds.size()));
    }
    for (const RoomTypeRow& room : RoomTypeRow::all())
        if (room.unlock_lv <= level && ((room.id >= 100 && room.id <= 210) || room.id == care_room))
            work[room.id];
    // The bare lookups above leave entries of 0 seconds, so a kind that no patient visits still
    // counts as missing and gets its one room.
    std::string changes;
    for (const LandRow& land : LandRow::all())
        if (land.unlock_level <= level)
            changes +=
                "INSERT OR IGNORE INTO land (player, id) SELECT player, " + text(land.id) + " FROM hospital;";
    const Tiles& ground = Tiles::getInstance();
    // Large rooms move over to the plots, small ones stay where they are.
    std::vector<std::string> movers;
    std::vector<TileRect> stayers;
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        const TileRect footprint = room->footprint();
        if (ground.getLandID(footprint.start) == Land::home) continue;
        if (footprint.size.x >= plot_side)
            movers.push_back(id);
        else
            stayers.push_back(footprint);
    }
    // This index moves forward and doesn't go back, so a plot is given away once at most. Moved
    // rooms choose before new ones are built.
    std::size_t next = 0;
    const auto isFree = [&](const Plot& plot) {
        const TileRect place{plot.start, {plot_side, plot_side}};
        for (const TileRect& room : stayers)
            for (const Tile tile : room)
                if (place.contains(tile)) return false;
        return LandRow::get(static_cast<int>(ground.getLandID(plot.start)))->unlock_level <= level;
    };
    const auto hasPlace = [&] {
        while (next < std::size(later_plots) && !isFree(later_plots[next])) ++next;
        return next < std::size(later_plots);
    };
    // Takes the next plot unchecked, so hasPlace must have said yes just before. The room is SQL
    // text, either an id or a subquery.
    const auto put = [&](const std::string& room) {
        const auto& [start, door] = later_plots[next++];
        changes += "UPDATE room SET x = " + text(start.x) + ", y = " + text(start.y) +
                   ", side = " + text(static_cast<int>(door)) + " WHERE id = " + room + ";";
    };
    for (const std::string& id : movers)
        if (hasPlace()) put(id);
    // Seats and machines between them find a new place.
    changes += "DELETE FROM device WHERE x > 50 OR y < 20 OR y > 65;";
    while (hasPlace()) {
        // Twelve rooms keep a rest room busy, and everybody needs a toilet.
        const int type = rooms[rest_room] < 3 ? rest_room : rooms[toilet] < 2 ? toilet : busiest(work, rooms);
        // Counted at once, so the next choice sees it. With 6000 seconds in two rooms and 4000 in
        // one, the second kind is chosen, 4000 against 3000, and then drops to 2000.
        ++rooms[type];
        // Player and wallpaper are copied from a room of type 100, and without one no row would be
        // inserted. The update after it finds the new room by the highest id, so the two
        // statements must stay together.
        changes +=
            "INSERT INTO room (player, type, level, wallpaper, stored, built, upgraded, paid_money, "
            "paid_gems)"
            " SELECT player, " +
            text(type) + ", 0, wallpaper, 0, 0, 0, 0, 0 FROM room WHERE type = 100 LIMIT 1;";
        put("(SELECT max(id) FROM room)");
    }
    return changes;
}

// What has become of them and of everybody in them.
std::string riches(int level) {
    std::string changes = "UPDATE record SET value = " + text(level) + " WHERE key = 'hl';";
    // With two arguments max compares values within a row, so a room that is already higher keeps
    // its level, and a result of -1 changes nothing.
    for (const RoomTypeRow& room : RoomTypeRow::all())
        changes += "UPDATE room SET level = max(level, " + text(highestLevelOf(room.id, level) - 1) +
                   ") WHERE type = " + text(room.id) + ";";
    // The wide type keeps the product from overflowing: a cost of 100,000,000 would give
    // 2,500,000,000, too much for a 32-bit int.
    constexpr long long purchases = 25;
    changes +=
        "UPDATE record SET value = " +
        std::to_string(purchases * nextRoomLevel(pharmacy, highestLevelOf(pharmacy, level) - 1)->cost) +
        " WHERE key = 'hm';";
    return changes + "UPDATE member SET star = max(star, " + text(level / 18) + ") WHERE kind < 30000;";
}

// What is open has been researched. A nurse may stand where a doctor works now.
std::string research(int level) {
    std::string changes = "UPDATE member SET room = 0;";
    // The WHERE 1 is needed: without it SQLite would read ON as the start of a join condition.
    // Research that has got further isn't set back.
    for (const ResearchRow& tech : ResearchRow::all())
        if (tech.unlock_lv <= level)
            changes +=
                "INSERT INTO research SELECT player, " + text(tech.room_type) + ", " + text(tech.id) +
                " FROM hospital WHERE 1 ON CONFLICT DO UPDATE SET reached = max(reached, excluded.reached);";
    return changes;
}

// Changes the database of a hospital in which nobody plays.
void change(const std::filesystem::path& folder, const std::string& changes) {
    sqlite3* database = nullptr;
    sqlite3_open((folder / "hospitals.db").c_str(), &database);
    // The statements run in order and the first error ends the run. The message has to be read
    // before the database is closed.
    if (sqlite3_exec(database, changes.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        std::fprintf(stderr, "the hospital isn't ready: %s\n", sqlite3_errmsg(database));
    sqlite3_close(database);
}

// Until `done` says so. It is asked once the hospital stands.
template <class Done>
void play(const std::filesystem::path& folder, std::int64_t date, int level, int seed, Done done) {
    Options options;
    options.data = folder;
    options.language = "en";
    options.neighbours = 0;
    options.hospital = level;
    playGame(options, date, seed, 3600, std::move(done));
}

}  // namespace

void addWork(Rooms& work, int level, int patient, int number, int stage_factor) {
    const auto& disease = *DiseaseRow::get(PatientRow::get(patient)->disease);
    const auto visit = [&](int room) {
        work[room] += number * RoomLevelRow::of(room, 0)->work_cd / patientPlaces(room);
    };
    // The factor counts in tenths. With a cure value of 100, level 60 and an ability of 30, each
    // visit takes off 60, so two rooms are enough; a factor of 15 starts at 150 and needs three.
    int unknown = disease.cure_value * stage_factor / 10;
    for (const int room : disease.lv) {
        if (!room || unknown <= 0) break;
        visit(room);
        const int by_staff = level / 2;
        unknown -= RoomLevelRow::of(room, std::max(0, highestLevelOf(room, level) - 1))->ability + by_staff;
    }
    // Treatment is added even if the rooms ran out before enough was known.
    visit(disease.heal);
}

std::string fit(const Rooms& work, Rooms rooms) {
    std::string changes, needed;
    for (const auto& [room, seconds] : work) needed += (needed.empty() ? "" : ", ") + text(room);
    // The subquery runs anew for each statement, and a converted room has a needed type by then,
    // so it isn't taken twice. When no room is left to convert, the update matches nothing.
    const auto add = [&](int room) {
        changes += "UPDATE room SET type = " + text(room) +
                   " WHERE id = (SELECT id FROM room WHERE type BETWEEN 100 AND 210 AND type NOT IN (" +
                   needed + ") ORDER BY type LIMIT 1);";
        ++rooms[room];
    };
    for (const auto& [room, seconds] : work)
        if (!rooms.contains(room)) add(room);
    const char* const number = std::getenv("UPGRADES");
    for (int left = number ? std::atoi(number) : 0; left > 0; --left) add(busiest(work, rooms));
    return changes;
}

void putUpHospital(const std::filesystem::path& folder, std::int64_t date, int level, int seed,
                   const std::function<std::string(int level, const Rooms& rooms)>& prepared) {
    // Settled before the callback below raises level to what the game reports.
    const bool is_kept = level <= longest_played;
    Rooms rooms;
    std::string changes;
    play(folder, date, std::min(level, longest_played), seed, [&] {
        for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) ++rooms[room->getRoomType()];
        if (!is_kept) changes = growth(level, rooms);
        level = std::max(level, HospitalInfo::getInstance().getLevel());
        return true;
    });
    if (prepared) changes += prepared(level, rooms);
    // The order matters: new rooms must be in the table before riches raises their levels.
    change(folder, changes + research(level) + (is_kept ? "" : riches(level)));
    if (is_kept) return;
    // Declared before the player, who is given it, so that it is destroyed after them.
    Diary diary;
    std::optional<Newcomer> player;
    constexpr double evening = 900;
    double bedtime = 0;
    play(folder, date, longest_played, seed, [&] {
        if (!player) {
            bedtime = engine::clock().now() + evening;
            player.emplace(diary, bedtime);
        }
        player->play();
        return engine::clock().now() > bedtime;
    });
    change(folder, "DELETE FROM union_quest; DELETE FROM stage_try");
}
