// The timed challenge stages, each in the player's own hospital. What happens there is reported as always:
// the end of a stage is judged by that, not by what the game says of it.
#include <algorithm>
#include <cmath>
#include <optional>
#include <string>
#include <vector>

#include "data/patients.h"
#include "data/possessions.h"
#include "data/stages.h"
#include "server/boosts.h"
#include "server/contests.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/neighbours.h"
#include "server/records.h"
#include "server/rivals.h"
#include "server/treatment.h"
#include "server/why.h"

namespace server {
namespace {

using Stage = StageRow;

// So much can lie between the game's clock and ours, while its reports are on their way.
constexpr int seconds_of_grace = 10;

// --- Tries

// How many of today's are left; all come back at midnight.
int triesLeft(const Player& player) {
    return free_stage_tries - static_cast<int>(timesToday(player, Deed::stage_tried_free));
}

// A free one first, whatever the game offers: it may not know yet that a new day has begun.
bool payTry(const Player& player, bool with_ticket) {
    return didAgain(player, Deed::stage_tried_free, free_stage_tries) ||
           (with_ticket ? exchange(player, {{Count::stage_tickets, -1}}, Reason::none)
                        : exchange(player, {{Count::gems, -stage_try_price}}, Reason::stage_tries_bought));
}

// The stage that is being played. `paused` is when the game was left, or 0: the stage's clock stands still
// until the game goes on with it. `won` is after how many seconds its goals were met, or 0. Who has a ghost
// counts as two, but has made one visit.
struct Try {
    int stage;
    std::int64_t begun, paused;
    int money, cured, ended, lost, died, of_disease;
    int won, visits;
    std::int64_t attempt;  // the number that the game has given it
    int fees = 0;          // paid at the desk, for diagnoses and for treatments

    const Stage& row() const { return *Stage::get(stage); }
    int seconds(std::int64_t now) const { return static_cast<int>((paused ? paused : now) - begun); }
    StageTally tally() const {
        return {.money = money,
                .cured = cured,
                .of_disease = of_disease,
                .ended = ended,
                .lost = lost,
                .died = died};
    }
};
// One that only a newer game knows isn't played here.
std::optional<Try> present(const Player& player) {
    const auto now = player.database.first<Try>(
        "SELECT stage, begun, paused, money, cured, ended, lost, died, of_disease, won, visits, attempt,"
        " fees FROM stage_try WHERE player = ?",
        player.id);
    return now && Stage::get(now->stage) ? now : std::nullopt;
}

void write(const Player& player, const Try& now) {
    player.database.run("INSERT OR REPLACE INTO stage_try VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
                        player.id, now.stage, now.begun, now.paused, now.money, now.cured, now.ended,
                        now.lost, now.died, now.of_disease, now.won, now.visits, now.attempt, now.fees);
}

// Something was counted. A game whose connection is lost goes on for a while, and tells of it later.
void writeCount(const Player& player, Try now) {
    if (now.paused) now.paused = std::max(now.paused, player.done);
    if (!now.row().isWon(now.tally())) {
        now.won = 0;
    } else if (!now.won) {
        now.won = std::max(1, now.seconds(player.done));
    }
    write(player, now);
}

// All patients have gone, and what the rooms might have done before belongs to nobody.
void begin(const Player& player, int stage, std::int64_t attempt) {
    const bool on_last_connection = player.done < player.world.online.at(player.id).came;
    write(player, {.stage = stage,
                   .begun = player.done,
                   .paused = on_last_connection ? player.done : 0,
                   .attempt = attempt});
    beginWork(player);
}

int bestOf(const Player& player, int stage) {
    return player.database
        .first<int>("SELECT seconds FROM stage_best WHERE player = ? AND stage = ?", player.id, stage)
        .value_or(0);
}

// The stars of a stage that was won since the hospital has stood here.
int starsIn(const Player& player, int stage) {
    return bestOf(player, stage) ? starsOf(player, stage) : 0;
}

// The highest that is won, as far as this game goes.
int stagesWon(const Player& player) {
    const auto highest =
        player.database.first<int>("SELECT max(stage) FROM stage_best WHERE player = ?", player.id);
    return std::min(highest.value_or(0), Stage::all().back().id);
}

// --- Who is fastest

struct Place {
    PlayerId player;
    int seconds;
};
// Players first, the town behind them where they are as fast.
std::vector<Place> fastestIn(World& world, int stage) {
    constexpr int most = 100;
    auto places = world.database.all<Place>(
        "SELECT player, seconds FROM stage_best WHERE stage = ? ORDER BY seconds, time, player LIMIT ?",
        stage, most);
    for (const PlayerId id : neighbours(world)) {
        if (const auto seconds = bestTime({world, id}, *Stage::get(stage))) places.push_back({id, *seconds});
    }
    std::ranges::stable_sort(places, {}, &Place::seconds);
    return places;
}

int rankIn(const Player& player, int stage) {
    const auto places = fastestIn(player.world, stage);
    const auto own = std::ranges::find(places, player.id, &Place::player);
    return own == places.end() ? -1 : static_cast<int>(own - places.begin()) + 1;
}

void sendRank(Player& player, const Value& request) {
    constexpr int shown = 5;
    const auto* const stage = rowIn<Stage>(request["step"]);
    if (!stage) return;
    Value best = Value::table();
    for (const Place& place : fastestIn(player.world, stage->id)) {
        if (best.size() == shown) break;
        best.add({{"name", nameOf({player.world, place.player})}, {"time", std::to_string(place.seconds)}});
    }
    Value answer = {{"step", std::to_string(stage->id)},
                    {"rank", std::to_string(rankIn(player, stage->id))},
                    {"rs", std::move(best)}};
    if (const int seconds = bestOf(player, stage->id)) answer.set("bt", std::to_string(seconds));
    player.send("get_stage_rank_resp", answer);
}

// --- Who can have come by now, and paid

int secondsBetweenPatients(const Player& player, const Try& now) {
    return shortestArrivalPeriod(player, now.row().frequency, now.begun);
}

int arrived(const Player& player, const Try& now) {
    return 1 + (now.seconds(player.done) + seconds_of_grace) / secondsBetweenPatients(player, now);
}

// Who hasn't gone home yet.
int expected(const Player& player) {
    const auto now = present(player);
    return now ? std::max(0,
                          now->row().patientsAt(static_cast<int>(held(player, Count::level))) - now->visits)
               : 0;
}

// Whoever is still here when it ends has had care as well, and takes nobody's place in the day.
void countThoseHere(const Player& player, const Try& now) {
    const int here = std::min(arrived(player, now) - now.visits, expected(player));
    if (here > 0) did(player, Deed::came_for_contest, here, static_cast<int>(PatientEvent::stage));
}

// The next one is paid, and the end of the last one is still to be told.
bool hasPaidNext(const Player& player) {
    return player.database.has("SELECT 1 FROM stage_try_paid WHERE player = ?", player.id);
}

// It is over. One that is paid already begins at once.
void makeWay(const Player& player, const Try& now) {
    countThoseHere(player, now);
    player.database.run("DELETE FROM stage_try WHERE player = ?", player.id);
    struct Paid {
        int stage;
        std::int64_t attempt;
    };
    if (const auto next = player.database.first<Paid>(
            "DELETE FROM stage_try_paid WHERE player = ? RETURNING stage, attempt", player.id))
        begin(player, next->stage, next->attempt);
}

// How often one of its patients pays at most.
int feesOfOne(const Stage& stage) {
    int most = 0;
    for (const int kind : stage.p) {
        const auto* const patient = PatientRow::get(kind);
        int fees = 1;
        for (int step = 1; patient && step <= treatment_step; ++step)
            fees += getTargetRoom(patient->disease, step) != 0;
        most = std::max(most, fees);
    }
    return most;
}

// The stage's clock can't show less when so many have been here.
int leastSeconds(const Player& player, const Try& now) {
    const int payers = now.fees / feesOfOne(now.row());
    return std::max(
        0, (std::max(now.visits, payers) - 1) * secondsBetweenPatients(player, now) - seconds_of_grace);
}

// The game was left, or its device slept, and goes on: neither the stage nor the hospital has gone on
// meanwhile.
void goOn(const Player& player, const Value& slept) {
    auto now = present(player);
    if (!now) return;
    auto& silence = player.world.online.at(player.id).silence;
    const auto asleep = [&] {
        const std::int64_t most = now->seconds(player.now) - leastSeconds(player, *now);
        return std::clamp<std::int64_t>(
            slept.integer(), 0, std::max<std::int64_t>(0, std::min(silence.until - silence.since, most)));
    };
    const auto seconds = now->paused ? player.now - now->paused : asleep();
    if (!now->paused && !seconds) return;
    // Nobody sleeps the same hour twice.
    silence.since = silence.until;
    now->begun += seconds;
    now->paused = 0;
    write(player, *now);
    rest(player, seconds);
}

void sendStages(Player& player, const Value& request) {
    // The game tells first how stages have ended. One that was closed before that has begun anew; only what
    // was won is still to be told.
    if (const auto now = present(player); now && !now->won && hasPaidNext(player)) makeWay(player, *now);
    goOn(player, request["slept"]);
    struct Best {
        int stage, seconds;
    };
    Value times = Value::table(), stars = Value::table();
    for (const auto& [stage, seconds] :
         player.database.all<Best>("SELECT stage, seconds FROM stage_best WHERE player = ?", player.id)) {
        times.set(stage, seconds);
        stars.set(stage, starsOf(player, stage));
    }
    Value answer = {{"num", std::to_string(triesLeft(player))},
                    {"step", std::to_string(stagesWon(player))},
                    {"tm", std::move(times)},
                    {"stars", std::move(stars)}};
    // The game may have been closed in the middle of one.
    if (const auto now = present(player))
        answer.set("on", Value{{"step", now->stage},
                               {"time", now->seconds(player.now)},
                               {"money", now->money},
                               {"cured", now->cured},
                               {"ended", now->ended},
                               {"lost", now->lost},
                               {"died", now->died},
                               {"visits", now->visits},
                               {"attempt", now->attempt},
                               {"of_disease", now->of_disease}});
    player.send("get_stage_info_resp", answer);
}

// --- A stage is played

// The game has let the first patient in. A stage that runs already is being played anew, and its end is still
// to be told.
void start(Player& player, const Value& request) {
    constexpr int ticket = 2;
    const auto* const stage = rowIn<Stage>(request["step"]);
    const bool may = stage && stage->id <= stagesWon(player) + 1 &&
                     held(player, Count::level) >= stage->unlock &&
                     (!contestOf(player).tournament_door || refuse(player, Why::tournament_round_runs)) &&
                     (hasPaidNext(player) || payTry(player, request["tp"].whole() == ticket));
    const std::int64_t attempt = request["attempt"].integer();
    if (may) {
        if (present(player)) {
            player.database.run("INSERT OR REPLACE INTO stage_try_paid VALUES (?, ?, ?)", player.id,
                                stage->id, attempt);
        } else {
            begin(player, stage->id, attempt);
        }
    }
    player.send("begin_stage_match_resp",
                {{"num", std::to_string(triesLeft(player))}, {"result", may ? "true" : "false"}});
}

// How long the win has taken: no less than our clock says, which may have begun to count within a second. The
// clock of a slow machine lags behind, by up to as much again: what was in time there is.
std::optional<int> timeOf(const Try& now, const Value& told) {
    const int longest = now.row().time[0];
    const auto seconds = numberIn(told, 1, longest);
    if (!seconds || !now.won || now.won > 2 * longest) return std::nullopt;
    return std::min(longest, std::max(*seconds, now.won - 1));
}

// Says what it has brought.
Stage::Prize win(const Player& player, const Stage& stage, int seconds) {
    const int stars = stage.starsFor(seconds);
    const auto prize =
        stage.prize(stars, static_cast<int>(held(player, Count::level)), starsIn(player, stage.id));
    std::vector<Change> prizes = {{Count::experience, prize.experience}, {Count::money, prize.coins}};
    if (stars == 3) prizes.push_back({item(stageBox(stage.id)), 1});
    exchange(player, prizes, Reason::none);
    player.database.run(
        "INSERT INTO stage_best VALUES (?1, ?2, ?3, ?4) ON CONFLICT DO UPDATE SET"
        " seconds = excluded.seconds, time = excluded.time WHERE excluded.seconds < seconds",
        player.id, stage.id, seconds, player.now);
    did(player, Deed::stage_won, 1, stage.id);
    if (stars >= 2) did(player, Deed::stage_won_with_two_stars, 1, stage.id);
    if (stars == 3) did(player, Deed::stage_won_with_three_stars, 1, stage.id);
    return prize;
}

// How an attempt has ended.
struct End {
    std::int64_t attempt;
    int stage, how, seconds;
    std::int64_t experience, coins;
};

void tellEnd(const Player& player, const End& end) {
    Value answer = {{"result", "true"},
                    {"stage", std::to_string(stagesWon(player))},
                    {"num", std::to_string(triesLeft(player))},
                    {"restart", std::to_string(end.how)},
                    {"time", std::to_string(end.seconds)},
                    {"rank", std::to_string(rankIn(player, end.stage))},
                    {"stars", std::to_string(starsIn(player, end.stage))},
                    {"exp", std::to_string(end.experience)},
                    {"coins", std::to_string(end.coins)}};
    if (const int best = bestOf(player, end.stage)) answer.set("bt", std::to_string(best));
    player.send("finish_stage_resp", answer);
}

void finish(Player& player, const Value& request) {
    constexpr int restart = 1, won = 3, failed = 4;
    const auto now = present(player);
    const auto code = numberIn(request["restart"], restart, failed);
    const std::int64_t attempt = request["attempt"].integer();
    const auto refuse = [&] { player.send("finish_stage_resp", {{"result", "false"}}); };
    // The answer was lost with a connection, so the game asks again. The next attempt may have begun.
    const auto last = player.database.first<End>(
        "SELECT attempt, stage, how, seconds, experience, coins FROM stage_ended WHERE player = ?",
        player.id);
    if (attempt && last && last->attempt == attempt && Stage::get(last->stage)) return tellEnd(player, *last);
    if (!now || !code || request["step"].whole() != now->stage || attempt != now->attempt) return refuse();
    const auto seconds = *code == won ? timeOf(*now, request["time"]) : -1;
    if (!seconds) return refuse();
    makeWay(player, *now);
    const auto prize = *code == won ? win(player, now->row(), *seconds) : Stage::Prize{};
    const End end = {attempt, now->stage, *code, *seconds, prize.experience, prize.coins};
    player.database.run("INSERT OR REPLACE INTO stage_ended VALUES (?, ?, ?, ?, ?, ?, ?)", player.id,
                        end.attempt, end.stage, end.how, end.seconds, end.experience, end.coins);
    tellEnd(player, end);
}

// --- What happens meanwhile

int stageRunning(const Player& player) {
    const auto now = present(player);
    return now ? now->stage : 0;
}

bool count(const Player& player, const WentHome& patient) {
    auto now = present(player);
    if (!now || now->visits >= arrived(player, *now) || !expected(player)) return false;
    ++now->visits;
    now->ended += patient.patients;
    if (patient.how == Deed::cured) now->cured += patient.patients;
    if (patient.how == Deed::died) now->died += patient.patients;
    if (patient.how == Deed::left || patient.how == Deed::sent_away) now->lost += patient.patients;
    if (patient.how == Deed::cured && now->row().asksFor(patient.disease))
        now->of_disease += patient.patients;
    writeCount(player, *now);
    return true;
}

void hear(const Player& player, Deed deed, std::int64_t times, int) {
    if (deed != Deed::fee_earned) return;
    auto now = present(player);
    if (!now || now->fees >= arrived(player, *now) * feesOfOne(now->row())) return;
    ++now->fees;
    now->money += static_cast<int>(times);
    writeCount(player, *now);
}

void leave(const Player& player) {
    player.database.run("UPDATE stage_try SET paused = ? WHERE player = ? AND paused = 0", player.now,
                        player.id);
}

// Whoever played when the server ended has left with it.
void pauseAll(World& world) {
    world.database.run(
        "UPDATE stage_try SET paused = max(begun, (SELECT until FROM lived)) WHERE paused = 0");
}

const Feature feature({
    .name = "challenges",
    .tables =
        {"CREATE TABLE stage_try (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " stage INTEGER NOT NULL, begun INTEGER NOT NULL, paused INTEGER NOT NULL,"
         " money INTEGER NOT NULL, cured INTEGER NOT NULL, ended INTEGER NOT NULL,"
         " lost INTEGER NOT NULL, died INTEGER NOT NULL, of_disease INTEGER NOT NULL);"
         "CREATE TABLE stage_try_paid (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " stage INTEGER NOT NULL);"
         "CREATE TABLE stage_best (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " stage INTEGER NOT NULL, seconds INTEGER NOT NULL, time INTEGER NOT NULL,"
         " PRIMARY KEY (player, stage)) WITHOUT ROWID;"
         "CREATE INDEX stage_best_seconds ON stage_best (stage, seconds)",
         "ALTER TABLE stage_try ADD COLUMN won INTEGER NOT NULL DEFAULT 0",
         "ALTER TABLE stage_try ADD COLUMN visits INTEGER NOT NULL DEFAULT 0;"
         "ALTER TABLE stage_try ADD COLUMN attempt INTEGER NOT NULL DEFAULT 0;"
         "ALTER TABLE stage_try_paid ADD COLUMN attempt INTEGER NOT NULL DEFAULT 0;"
         "CREATE TABLE stage_ended (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " attempt INTEGER NOT NULL, stage INTEGER NOT NULL, how INTEGER NOT NULL, seconds INTEGER NOT "
         "NULL)",
         "ALTER TABLE stage_try ADD COLUMN fees INTEGER NOT NULL DEFAULT 0",
         "ALTER TABLE stage_ended ADD COLUMN experience INTEGER NOT NULL DEFAULT 0",
         "ALTER TABLE stage_ended ADD COLUMN coins INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"get_stage_info", sendStages},
                 {"get_stage_rank", sendRank},
                 {"begin_stage_match", start},
                 {"finish_stage", finish}},
    .hears = hear,
    .brings = {.event = PatientEvent::stage, .running = stageRunning, .expected = expected, .counts = count},
    .goes = leave,
    .starts = pauseAll,
});

}  // namespace
}  // namespace server
