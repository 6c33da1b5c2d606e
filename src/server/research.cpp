/*
 * Lets a hospital research one level at a time and remembers how far each treatment room has come.
 * The table research holds the row reached for a player and room type, while research_running
 * holds the research that is under way. begin() checks, takes the price and writes the running
 * row; finish() stores the new level and deletes that row, and stop() deletes it without a level.
 * Nothing ends by the clock alone: finish() runs when the game reports the end or pays to skip the
 * wait.
 */
#include "server/research.h"

#include <algorithm>
#include <string>

#include "data/prices.h"
#include "data/progress.h"
#include "server/all_or_nothing.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/why.h"

namespace server {
namespace {

// A game may be a little ahead.
constexpr int ahead = 1;

// The pharmacy of the first day knows its first diseases already.
int beginningOf(int room_type) {
    // Each room type has a hundred ids of its own: the first room begins at 7001, the next at
    // 7100, the one after at 7200.
    return 7000 + 100 * (room_type - ResearchRow::first_room) +
           (room_type == ResearchRow::first_room ? 1 : 0);
}

// One at a time. It is called by what it starts from.
struct Running {
    // The row that the player had reached at the start. Finishing leads to from + 1.
    int from;
    // A point in time on the same clock as player.now, not a number of seconds left.
    std::int64_t ends;
    // All of it comes back when it is cancelled.
    long long paid_money, paid_gems;
};
// One that only a newer game can finish doesn't run here, and the next takes its place.
std::optional<Running> runningOf(const Player& player) {
    const auto running = player.database.first<Running>(
        "SELECT started_from, ends, paid_money, paid_gems FROM research_running WHERE player = ?", player.id);
    // Hiding such a row here is enough: begin() then finds nothing running, and its INSERT OR
    // REPLACE overwrites it.
    return running && ResearchRow::get(running->from + 1) ? running : std::nullopt;
}

int left(const Player& player, const Running& running) {
    // Overdue research has 0 seconds left, never a negative number.
    return static_cast<int>(std::max<std::int64_t>(0, running.ends - player.now));
}

// Gives nothing back. Whoever cancels must pay back the price separately.
void stop(const Player& player) {
    player.database.run("DELETE FROM research_running WHERE player = ?", player.id);
}

void finish(const Player& player, const Running& running) {
    const int reached = running.from + 1;
    // The row can be dereferenced unchecked because runningOf() lets nothing through whose next
    // row is unknown.
    player.database.run("INSERT OR REPLACE INTO research VALUES (?, ?, ?)", player.id,
                        ResearchRow::get(reached)->room_type, reached);
    stop(player);
    did(player, Deed::researched);
}

bool skip(const Player& player, const Running& running) {
    // When the payment fails, the research simply runs on.
    if (!paySkip(player, Wait::research, left(player, running), Reason::research_skipped)) return false;
    finish(player, running);
    return true;
}

bool begin(const Player& player, const Value& from, bool missing_in_gems) {
    const auto* const row = rowIn<ResearchRow>(from);
    const auto* const next = row ? ResearchRow::get(row->id + 1) : nullptr;
    // It must start from exactly the row reached, so no level is skipped or researched twice.
    // Comparing room types keeps the last row of one room from leading into the next room's ids.
    // The player's level is measured against the next row, while price and duration come from the
    // row it starts from.
    if (!next || next->room_type != row->room_type || researchOf(player, row->room_type) != row->id ||
        next->unlock_lv > held(player, Count::level))
        return false;
    if (runningOf(player)) return refuse(player, Why::research_runs);
    Price price = {row->upgrade_money, 0};
    if (missing_in_gems) price = paidWith(held(player, Count::money), price);
    if (!pay(player, price, Reason::research_started)) return false;
    // What is stored is the price after gems have filled the gap, so that cancelling returns the
    // same mix of money and gems.
    player.database.run("INSERT OR REPLACE INTO research_running VALUES (?, ?, ?, ?, ?)", player.id, row->id,
                        player.now + row->upgrade_cd, price.money, price.gems);
    return true;
}

// --- What the game asks. Most answers say only whether it has been done; then the game asks for the list.

void answer(const Player& player, std::string_view message, bool done) {
    player.send(message, {{"state", done ? "1" : "0"}});
}

Value linesOf(const Player& player) {
    Value lines = Value::table();
    // The keys count from t1 for the first room. Rooms without any research are listed too, with
    // the row they begin at.
    for (int room = ResearchRow::first_room; room <= ResearchRow::last_room; ++room)
        lines.set("t" + std::to_string(room - ResearchRow::first_room + 1),
                  std::to_string(researchOf(player, room)));
    return lines;
}

void sendLines(Player& player, const Value&) {
    Value lines = linesOf(player);
    // Without running research both fields are missing. Here cd is the time of the end, not the
    // seconds left.
    if (const auto running = runningOf(player)) {
        lines.set("tid", std::to_string(running->from));
        lines.set("cd", std::to_string(running->ends));
    }
    player.send("tech_info_resp", lines);
}

void sendLinesToVisitor(Player& player, const Value&) {
    const Player owner = player.onShow();
    Value lines = linesOf(owner);
    lines.set("pid", std::to_string(owner.id));
    player.send("get_person_tech_resp", {{"rs", std::move(lines)}});
}

void startForMoney(Player& player, const Value& request) {
    if (!begin(player, request["tech_id"], false)) return answer(player, "tech_create_resp", false);
    // There is surely one now: begin() has just written it and has checked that its next row
    // exists.
    const Running running = *runningOf(player);
    player.send(
        "tech_create_resp",
        {{"state", "1"}, {"t_id", std::to_string(running.from)}, {"cd", std::to_string(running.ends)}});
}

void startForGems(Player& player, const Value& request) {
    answer(player, "tech_gold_active_resp", begin(player, request["tech_id"], true));
}

void complete(Player& player, const Value&) {
    const auto running = runningOf(player);
    // With one second left it is done, with two it isn't.
    const bool done = running && left(player, *running) <= ahead;
    if (done) finish(player, *running);
    answer(player, "tech_active_resp", done);
}

void cancel(Player& player, const Value&) {
    const auto running = runningOf(player);
    // Once the time is up there is nothing to cancel: the level is due and the price stays paid.
    const bool in_time = (running && left(player, *running) > 0) || refuse(player, Why::has_changed);
    if (in_time) {
        stop(player);
        // Negative amounts pay back. They come from the copy read before stop() deleted the row.
        pay(player, {-running->paid_money, -running->paid_gems}, Reason::research_cancelled);
    }
    answer(player, "tech_cancel_resp", in_time);
}

void skipWait(Player& player, const Value&) {
    const auto running = runningOf(player);
    answer(player, "tech_killcd_resp", running && skip(player, *running));
}

bool skipAndBegin(const Player& player, const Value& from) {
    // Both steps stand or fall together: commit() is reached only when the wait is paid and the
    // next level has begun.
    AllOrNothing both(player.world);
    const auto running = runningOf(player);
    // The order matters: begin() refuses while something runs, and it wants the row that skip()
    // has just reached.
    if (!running || !skip(player, *running) || !begin(player, from, true)) return false;
    both.commit();
    return true;
}

void skipAndStart(Player& player, const Value& request) {
    answer(player, "tech_god_service_resp", skipAndBegin(player, request["t_id"]));
}

const Feature research({
    .name = "research",
    .tables =
        {"CREATE TABLE research (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " room_type INTEGER NOT NULL, reached INTEGER NOT NULL, PRIMARY KEY (player, room_type))"
         " WITHOUT ROWID;"
         "CREATE TABLE research_running (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " started_from INTEGER NOT NULL, ends INTEGER NOT NULL, paid_money INTEGER NOT NULL,"
         " paid_gems INTEGER NOT NULL)"},
    .handlers = {{"tech_info", sendLines},
                 {"get_person_tech", sendLinesToVisitor},
                 {"tech_create", startForMoney},
                 {"tech_gold_active", startForGems},
                 {"tech_active", complete},
                 {"tech_cancel", cancel},
                 {"tech_killcd", skipWait},
                 {"tech_god_service", skipAndStart}},
});

}  // namespace

int researchOf(const Player& player, int room_type) {
    if (room_type < ResearchRow::first_room || room_type > ResearchRow::last_room) return 0;
    // No row is stored before the first level is finished, so a missing one means the beginning.
    return player.database
        .first<int>("SELECT reached FROM research WHERE player = ? AND room_type = ?", player.id, room_type)
        .value_or(beginningOf(room_type));
}

int levelsResearched(const Player& player, int room_type) {
    const int reached = researchOf(player, room_type);
    // For the first room 7003 gives 7003 - 7001 = 2 levels. The 0 of other rooms must not be
    // reckoned with.
    return reached ? reached - beginningOf(room_type) : 0;
}

std::optional<int> shortenResearch(const Player& player, int seconds) {
    const auto running = runningOf(player);
    if (!running) return std::nullopt;
    // With 500 seconds left, 600 off give 0 and the end moves to now. The row stays until the game
    // asks for the level.
    const int now_left = std::max(0, left(player, *running) - seconds);
    player.database.run("UPDATE research_running SET ends = ? WHERE player = ?", player.now + now_left,
                        player.id);
    return now_left;
}

}  // namespace server
