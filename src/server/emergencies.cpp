#include "server/emergencies.h"

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "data/care_rules.h"
#include "server/boosts.h"
#include "server/contests.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/why.h"

namespace server {
namespace {

// --- The one that the player has taken on. It stays until its reward is claimed.

struct Emergency {
    std::int64_t id;
    int row;
    int kind;  // of its patients
    std::int64_t begun;
    int cured, gone;
    bool card_taken;
};

// One that only a newer game knows doesn't run here, and the next takes its place.
std::optional<Emergency> emergencyOf(const Player& player) {
    const auto emergency = player.database.first<Emergency>(
        "SELECT id, row, kind, begun, cured, gone, card_taken FROM emergency WHERE player = ?", player.id);
    const bool is_known = emergency && EmergencyRow::get(emergency->row) && PatientRow::get(emergency->kind);
    return is_known ? emergency : std::nullopt;
}

const EmergencyRow& rowOf(const Emergency& emergency) {
    return *EmergencyRow::get(emergency.row);
}

bool isPerfect(const Emergency& emergency) {
    return emergency.cured == rowOf(emergency).num;
}

// Then nobody comes any more, and those who are here go home. The last cures may still be on their way.
bool isOver(const Player& player, const Emergency& emergency) {
    constexpr int seconds_of_grace = 10;
    return player.done > emergency.begun + rowOf(emergency).time + seconds_of_grace;
}

// How many patients can have come by now.
int arrived(const Player& player, const Emergency& emergency) {
    const auto& row = rowOf(emergency);
    const auto passed = std::min<std::int64_t>(player.now - emergency.begun, row.time);
    const int period = shortestArrivalPeriod(player, row.frequency, emergency.begun);
    return std::min(row.num, 1 + static_cast<int>(passed / period));
}

// What it has promised as it began, whenever it is paid.
int rateOf(const Player& player, const Emergency& emergency) {
    const Player then(player.world, player.id, player.now, emergency.begun);
    return rate(then, perk::emergency_rewards);
}

void sendEmergency(Player& player, const Value&) {
    Value list = Value::table();
    if (const auto running = emergencyOf(player)) {
        list.set(std::to_string(running->id), {{"h_id", std::to_string(running->row)},
                                               {"d_id", std::to_string(running->kind)},
                                               {"num", std::to_string(running->cured)},
                                               {"f_num", std::to_string(running->gone)},
                                               {"t", "1"},
                                               {"time", std::to_string(rowOf(*running).time)},
                                               {"create_time", std::to_string(running->begun)},
                                               {"rate", rateOf(player, *running)}});
        list.set("count", 1);
    }
    player.send("urgent_help_list_resp", {{"rs", std::move(list)}});
}

// --- The batches on offer. The game deals three a day; whoever pays for others gets them from the server.

void storeBatch(Player& player, const Value& request) {
    const auto place = numberIn(request["pos"], 1, emergency_batches);
    const int kind = request["model"].whole();
    // What a place pays is meant for its own patients.
    const auto* const row =
        place ? EmergencyRow::at(static_cast<int>(held(player, Count::level)), *place) : nullptr;
    if (!row || row->patient != kind) return;
    player.database.run("DELETE FROM emergency_batch WHERE player = ? AND day <> ?", player.id,
                        player.today());
    // The player may have paid for others since the game has asked what there is.
    if (player.database.first<int>("SELECT count(*) FROM emergency_batch WHERE player = ?", player.id) ==
        emergency_batches)
        return;
    // The last connection may have broken before all of them were here. One that has been taken on stays.
    player.database.run(
        "INSERT INTO emergency_batch VALUES (?, ?, ?, ?, 0)"
        " ON CONFLICT DO UPDATE SET kind = excluded.kind WHERE taken = 0",
        player.id, *place, kind, player.today());
}

void tellBatches(const Player& player) {
    struct Batch {
        int place, kind, taken;
    };
    Value list = Value::table();
    for (const auto& [place, kind, taken] : player.database.all<Batch>(
             "SELECT place, kind, taken FROM emergency_batch WHERE player = ? AND day = ?", player.id,
             player.today()))
        list.set(place, {{"num", std::to_string(1 + taken)}, {"model", kind}});
    // All of them or none: then the game deals new ones.
    if (list.size() < emergency_batches) list = Value::table();
    player.send("get_urgent_help_resp", {{"rs", std::move(list)}});
}

void sendBatches(Player& player, const Value&) {
    tellBatches(player);
}

// Free the first time. Later it takes a ticket, or gems that were paid just before.
bool payFor(const Player& player, int kind, bool with_ticket) {
    const auto taken = player.database.first<int>(
        "SELECT taken FROM emergency_batch WHERE player = ? AND day = ? AND kind = ? ORDER BY taken",
        player.id, player.today(), kind);
    if (!taken) return refuse(player, Why::has_changed);
    if (*taken == 0) return true;
    if (with_ticket) return exchange(player, {{Count::emergency_restarts, -1}}, Reason::emergency_retried);
    return player.database.run("DELETE FROM emergency_retry WHERE player = ?", player.id) > 0;
}

bool begin(const Player& player, const Value& request) {
    const int kind = request["d_id"].whole();
    // What it pays follows from its place among the three: nobody chooses it.
    const auto place = player.database.first<int>(
        "SELECT place FROM emergency_batch WHERE player = ? AND day = ? AND kind = ? ORDER BY taken",
        player.id, player.today(), kind);
    if (!place) return refuse(player, Why::has_changed);
    const auto* const row = EmergencyRow::at(static_cast<int>(held(player, Count::level)), *place);
    if (!row) return false;
    if (emergencyOf(player)) return refuse(player, Why::emergency_runs);
    const Contest others = contestOf(player);
    if (others.stage) return refuse(player, Why::challenge_runs);
    if (others.tournament_door) return refuse(player, Why::tournament_round_runs);
    if (!payFor(player, kind, request["jjjy"].integer() == 1)) return false;
    player.database.run("UPDATE emergency_batch SET taken = taken + 1 WHERE player = ? AND kind = ?",
                        player.id, kind);
    player.database.run("INSERT OR REPLACE INTO emergency VALUES (?, ?, ?, ?, ?, 0, 0, 0)", player.id,
                        request["id"].integer(), row->id, kind, player.now);
    return true;
}

void takeOn(Player& player, const Value& request) {
    player.send("urgent_help_create_resp", {{"result", begin(player, request)}});
}

// --- How it goes, and what it brings.

// Who leaves is only told; who is cured has been counted when they paid. Older games tell of a cure here,
// too.
void countGone(Player& player, const Value& request) {
    if (request["f_num"].exists())
        player.database.run("UPDATE emergency SET gone = gone + 1 WHERE player = ? AND id = ?", player.id,
                            request["id"].integer());
}

void tellCured(Player& player, const Value&) {
    const auto running = emergencyOf(player);
    player.send("get_urgetn_num_resp", {{"num", std::to_string(running ? running->cured : 0)}});
}

void reward(Player& player, const Value& request) {
    const auto ended = emergencyOf(player);
    const bool claimed = ended && ended->id == request["id"].integer();
    if (claimed) {
        player.database.run("DELETE FROM emergency WHERE player = ?", player.id);
        // Nobody has seen to patients who were still to come.
        if (arrived(player, *ended) == rowOf(*ended).num) did(player, Deed::emergency_ended);
        if (isPerfect(*ended)) did(player, Deed::emergency_mastered);
        const auto& row = rowOf(*ended);
        const Rate rewards(rateOf(player, *ended));
        if (ended->cured > 0)
            exchange(player,
                     {{item(row.item), rewards.down(1LL * row.item_num * ended->cured)},
                      {Count::experience, rewards.down(row.experienceFor(ended->cured))}},
                     Reason::emergency);
    }
    player.send("urgent_help_reward_resp", {{"result", claimed}});
}

// --- Its patients.

int rowRunning(const Player& player) {
    const auto running = emergencyOf(player);
    return running ? running->row : 0;
}

int expected(const Player& player) {
    const auto running = emergencyOf(player);
    return running && !isOver(player, *running) ? rowOf(*running).num - running->cured : 0;
}

// Whoever came with the emergency counts, whatever they have by now: a vampire may have bitten them.
bool countCured(const Player& player, const WentHome& patient) {
    const auto running = emergencyOf(player);
    if (patient.how != Deed::cured || !running || isOver(player, *running) ||
        running->cured >= arrived(player, *running))
        return false;
    player.database.run("UPDATE emergency SET cured = cured + 1 WHERE player = ?", player.id);
    return true;
}

const Feature emergencies({
    .name = "emergencies",
    .tables = {"CREATE TABLE emergency (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " id INTEGER NOT NULL, row INTEGER NOT NULL, kind INTEGER NOT NULL, begun INTEGER NOT NULL,"
               " cured INTEGER NOT NULL, gone INTEGER NOT NULL, card_taken INTEGER NOT NULL);"
               "CREATE TABLE emergency_batch (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " place INTEGER NOT NULL, kind INTEGER NOT NULL, day INTEGER NOT NULL, taken INTEGER NOT NULL,"
               " PRIMARY KEY (player, place)) WITHOUT ROWID;"
               "CREATE TABLE emergency_retry (player INTEGER PRIMARY KEY REFERENCES hospital"
               " ON DELETE CASCADE)"},
    .handlers = {{"urgent_help_list", sendEmergency},
                 {"urgent_help_create", takeOn},
                 {"urgent_help_progress", countGone},
                 {"urgent_help_reward", reward},
                 {"urgent_help_store", storeBatch},
                 {"get_urgent_help", sendBatches},
                 {"get_urgetn_num", tellCured}},
    .brings =
        {.event = PatientEvent::emergency, .running = rowRunning, .expected = expected, .counts = countCured},
});

}  // namespace

bool dealBatches(const Player& player) {
    const auto* const level = EmergencyKindsRow::get(static_cast<int>(held(player, Count::level)));
    if (!level) return false;
    if (!exchange(player, {{Count::emergency_tickets, -1}}, Reason::emergency_refreshed) &&
        !exchange(player, {{Count::gems, -other_batches_price}}, Reason::emergency_refreshed))
        return false;
    player.database.run("DELETE FROM emergency_batch WHERE player = ?", player.id);
    std::vector<int> kinds = level->un_lock_disease, dealt;
    while (dealt.size() < emergency_batches) {
        dealt.push_back(player.world.random.oneOf(kinds));
        std::erase(kinds, dealt.back());
    }
    // The hardest first, as everywhere: the first places pay more.
    std::ranges::sort(dealt, std::greater(),
                      [](int kind) { return DiseaseRow::get(PatientRow::get(kind)->disease)->cure_value; });
    for (int place = 1; place <= emergency_batches; ++place)
        player.database.run("INSERT INTO emergency_batch VALUES (?, ?, ?, ?, 0)", player.id, place,
                            dealt[static_cast<std::size_t>(place - 1)], player.today());
    tellBatches(player);
    return true;
}

bool payRetry(const Player& player) {
    // One that came to nothing is paid for already.
    if (player.database.has("SELECT 1 FROM emergency_retry WHERE player = ?", player.id)) return true;
    if (!exchange(player, {{Count::gems, -emergency_retry_price}}, Reason::emergency_retried)) return false;
    player.database.run("INSERT OR IGNORE INTO emergency_retry VALUES (?)", player.id);
    return true;
}

bool takeCard(const Player& player) {
    const auto running = emergencyOf(player);
    if (!running || !isPerfect(*running) || running->card_taken) return false;
    player.database.run("UPDATE emergency SET card_taken = 1 WHERE player = ?", player.id);
    return true;
}

}  // namespace server
