// The runs of the summer event: ten patients with traits, and points for whom the hospital cures of them.
#include "data/summer.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "framework/serialize.h"
#include "server/contests.h"
#include "server/deeds.h"
#include "server/event_purse.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/seasons.h"
#include "server/until_heard.h"
#include "server/why.h"

namespace server {
namespace {

using Guests = std::map<std::string, summer::Guest>;

// One that has ended stays until its player has heard of it.
struct Run {
    // The star is fixed at the start and multiplies the points. The two counts grow by one for
    // each guest who goes home.
    int star, cured, lost;
    bool ended;
};
// This also finds a run that has ended, so callers who need a running one must look at ended.
std::optional<Run> runOf(const Player& player) {
    return player.database.first<Run>("SELECT star, cured, lost, ended FROM summer_run WHERE player = ?",
                                      player.id);
}

// Runs are counted when they begin, so one that goes badly has used up its turn too.
int runsLeft(const Player& player) {
    return summer::runs_a_day - static_cast<int>(timesToday(player, Deed::summer_run_begun));
}

// --- Its guests, who are here or still to come.

Value describe(const std::map<int, int>& traits) {
    Value levels = Value::table();
    for (const auto& [trait, level] : traits) levels.set(trait, level);
    return levels;
}

std::map<int, int> readTraits(const Value& levels) {
    std::map<int, int> traits;
    for (const auto& [trait, level] : levels) traits[trait.whole()] = level.whole();
    return traits;
}

// All guests or none: a single one who may not come at this level and star empties the result. The
// names come from nameOfGuest, so entries under other names in the request are ignored.
std::optional<Guests> guestsIn(const Player& player, const Value& written, int star) {
    const Value list = unserialize(written);
    const auto level = static_cast<int>(held(player, Count::level));
    Guests guests;
    for (int number = 1; number <= summer::patients; ++number) {
        const std::string name = summer::nameOfGuest(number);
        const summer::Guest guest = {list[name]["model_id"].whole(), readTraits(list[name]["s_data"])};
        if (!mayCome(guest, level, star)) return {};
        guests[name] = guest;
    }
    return guests;
}

Value guestsOf(const Player& player) {
    struct Row {
        std::string name;
        int kind;
        std::string traits;
    };
    Value guests = Value::table();
    for (const Row& row :
         player.database.all<Row>("SELECT name, kind, traits FROM summer_guest WHERE player = ?", player.id))
        guests.set(row.name, {{"model_id", row.kind}, {"s_data", unserialize(row.traits)}});
    return guests;
}

// --- What the game is told. Progress has an action; without one, whoever is missing comes again.

Value resultOf(const Run& run) {
    return {{"complete", 1}, {"level", run.star}, {"succ", run.cured}, {"failed", run.lost}};
}

Value describe(const Player& player) {
    const auto run = runOf(player);
    // There are three cases. Without a run both counts are 0, a running one adds its star and the
    // guests still expected, and an ended one gives its result alone.
    Value record = run && run->ended ? resultOf(*run)
                                     : Value{{"succ", run ? run->cured : 0}, {"failed", run ? run->lost : 0}};
    record.set("left_num", runsLeft(player));
    record.set("my_score", collectedBy(player, Season::summer)[0]);
    if (run && !run->ended) {
        record.set("star", run->star);
        record.set("patient_data", serialize(guestsOf(player)));
    }
    return record;
}

void tell(const Player& player, bool is_progress) {
    constexpr const char* name = "summer_update_resp";
    // Leaving here keeps an ended run in the table while its player is away. The comes hook calls
    // tell again and delivers it.
    if (!player.online()) return;
    Value message = {{"rt", describe(player)}};
    if (is_progress) message.set("action", "1");
    const auto run = runOf(player);
    // Only the result of an ended run is handed to untilHeard; other messages go out with 0.
    player.send(name, message, run && run->ended ? untilHeard(player, name, {{"rt", resultOf(*run)}}) : 0);
    // This must follow describe and runOf, which still read the row. Once it is gone a new run can
    // start.
    player.database.run("DELETE FROM summer_run WHERE player = ? AND ended", player.id);
}

// --- A run.

void start(Player& player, const Value& request) {
    constexpr const char *begun = "1", *over = "-1", *no_more = "-2", *refused = "-3";
    const auto answer = [&](const char* result) { player.send("summer_start_resp", {{"ret", result}}); };
    if (!runs(player, Season::summer)) return answer(over);
    const auto star = numberIn(request["star"], 1, summer::highest_star);
    const auto guests = star ? guestsIn(player, request["patient_data"], *star) : std::nullopt;
    const Contest others = contestOf(player);
    // These two only tell the reason. The request is turned down below, together with the other
    // cases.
    if (others.stage) refuse(player, Why::challenge_runs);
    if (others.tournament_door) refuse(player, Why::tournament_round_runs);
    if (!guests || runOf(player) || others.stage || others.tournament_door) return answer(refused);
    // This counts the run, so it comes after the other checks: a refused start costs none of the
    // day's runs.
    if (!didAgain(player, Deed::summer_run_begun, summer::runs_a_day)) return answer(no_more);
    player.database.run("INSERT INTO summer_run VALUES (?, ?, 0, 0, 0)", player.id, *star);
    for (const auto& [name, guest] : *guests)
        player.database.run("INSERT INTO summer_guest VALUES (?, ?, ?, ?)", player.id, name, guest.kind,
                            serialize(describe(guest.traits)));
    player.send("summer_start_resp", {{"ret", begun}, {"rt", describe(player)}});
}

void end(const Player& player) {
    // There must be a run, or value() throws. count has just removed one of its guests, and
    // endLate asks starRunning first.
    const Run run = runOf(player).value();
    // Guests who haven't gone home by now count neither as cured nor as lost.
    player.database.run("DELETE FROM summer_guest WHERE player = ?", player.id);
    player.database.run("UPDATE summer_run SET ended = 1 WHERE player = ?", player.id);
    // Six cured with star 3 make 18 points.
    const int points = run.cured * run.star;
    // Whoever was away for long comes to a closed shop.
    if (!collect(player, Season::summer, points)) payOut(player, Season::summer, points);
    // More than half must be cured: of ten patients six are enough, since 12 > 10, but five are
    // not.
    if (2 * run.cured > summer::patients) did(player, Deed::summer_run_won, 1, run.star);
}

// 0 can stand for no run, because start accepts no star below 1.
int starRunning(const Player& player) {
    const auto run = runOf(player);
    return run && !run->ended ? run->star : 0;
}

int expected(const Player& player) {
    return *player.database.first<int>("SELECT count(*) FROM summer_guest WHERE player = ?", player.id);
}

bool count(const Player& player, const WentHome& patient) {
    // Deleting is also the test: a patient who isn't a guest of this run, or was counted before,
    // changes no row and is left to others.
    if (!player.database.run("DELETE FROM summer_guest WHERE player = ? AND name = ?", player.id,
                             patient.who))
        return false;
    // The comparison gives 1 or 0. For a cured patient cured grows by 1 and lost by 0, for any
    // other it is the reverse.
    player.database.run("UPDATE summer_run SET cured = cured + ?1, lost = lost + 1 - ?1 WHERE player = ?2",
                        patient.how == Deed::cured, player.id);
    // The last guest ends the run before tell, so that the message already carries the result.
    if (!expected(player)) end(player);
    tell(player, true);
    return true;
}

// Who was cured by then counts.
void endLate(const Player& player) {
    // Does nothing without a running run or while the event is still on, so it can be called again
    // and again.
    if (!starRunning(player) || runs(player, Season::summer)) return;
    end(player);
    tell(player, true);
}

// A game whose connection is lost has still to tell whom it has cured: its run ends when it is back.
void endAll(World& world, const Edition&) {
    for (const auto& [id, game] : world.online) {
        // Players not heard from for longer than longest_way are passed over, though they are
        // still in the online list.
        if (world.now - game.heard <= World::longest_way) endLate({world, id});
    }
}

// endLate is reached from the end of the event and from the minute hook. Whichever comes second
// finds no running run and does nothing.
const Feature feature({
    .name = "summer",
    .tables = {"CREATE TABLE summer_run (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " star INTEGER NOT NULL, cured INTEGER NOT NULL, lost INTEGER NOT NULL,"
               " ended INTEGER NOT NULL);"
               "CREATE TABLE summer_guest (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " name TEXT NOT NULL, kind INTEGER NOT NULL, traits TEXT NOT NULL,"
               " PRIMARY KEY (player, name)) WITHOUT ROWID;"
               "CREATE TABLE summer_points (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " points INTEGER NOT NULL)",
               "DROP TABLE summer_points"},
    .handlers = {{"summer_start", start},
                 {"summer_update", [](Player& player, const Value&) { tell(player, false); }}},
    .brings = {.event = PatientEvent::summer, .running = starRunning, .expected = expected, .counts = count},
    .comes = [](const Player& player) { tell(player, false); },
    .holds = {{Occasion::summer, nullptr, endAll}},
    .minute = endLate,
});

}  // namespace
}  // namespace server
