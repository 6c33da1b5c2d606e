/*
 * Keeps the number of patients whom a player may still receive today, sells more of them, and
 * refuses counts beyond the day's limit. quotaOf works out the present state from the stored row,
 * the level and the union, but stores nothing: whoever changes the result has to hand it to keep.
 * A new day or level therefore needs no clean-up, as the old row is simply read differently.
 * Beside that, countLesson gathers what cures teach, as totals for each day and as a moving
 * average.
 */
#include "server/quota.h"

#include <algorithm>
#include <string>
#include <utility>

#include "data/patient_quota.h"
#include "server/contests.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/union.h"

namespace server {
namespace {

// The three offers of more patients: what they bring, in percent of the day's quota.
constexpr int offers[] = {15, 40, 25};

// Begins anew with each day and with each level. Patients who were bought for the day stay beyond a new
// level.
struct Quota {
    // quotaOf selects its columns in the order of these fields, and keep writes them in the order
    // of the table, so a new field has to go into all three places.
    std::int64_t day = 0;
    int level = 0;
    int left = 0;
    int added = 0;  // patients that were bought
    // A part of added, and never more than it.
    int added_for_gems = 0;
    // Starts at 0 again with a new level too, and the price of the next offer with it.
    int purchases = 0;
    int by_union = 0;  // whoever leaves it keeps them for the day
};

// The level of a union brings its members some more each day.
int patientsByUnion(const Player& player) {
    // Without a union, or without a row for its level, nobody is added.
    const auto home = unionOf(player);
    const auto* const level = home ? UnionLevelRow::get(home->level) : nullptr;
    return level ? level->perks[0] : 0;
}

// Without a row for today, the player gets the full quota of the level and union, with nothing
// bought. A row of today at the same level holds as it is, whatever has become of the union since.
Quota quotaOf(const Player& player) {
    const int level = static_cast<int>(held(player, Count::level));
    const auto kept = player.database.first<Quota>(
        "SELECT day, level, left, added, added_for_gems, purchases, by_union FROM quota WHERE player = ?",
        player.id);
    const int by_union = patientsByUnion(player), cap = PatientFlowRow::of(level)->cap + by_union;
    Quota quota = {.day = player.today(), .level = level, .left = cap, .by_union = by_union};
    if (!kept || kept->day != quota.day) return quota;
    if (kept->level == level) return *kept;
    // After a new level, bought patients count as the last to be used. With 12 left and 30 bought,
    // 12 go over to the new level; with 50 left and 30 bought, 30 do, and the other 20 make way
    // for the new quota.
    quota.added = std::min(kept->added, kept->left);
    quota.added_for_gems = std::min(kept->added_for_gems, quota.added);
    quota.left += quota.added;
    return quota;
}

// Replaces the player's one row, so the quota has to be complete and come from quotaOf.
void keep(const Player& player, const Quota& quota) {
    player.database.run("INSERT OR REPLACE INTO quota VALUES (?, ?, ?, ?, ?, ?, ?, ?)", player.id, quota.day,
                        quota.level, quota.left, quota.added, quota.added_for_gems, quota.purchases,
                        quota.by_union);
}

// What a cure has taught on that day, on average.
std::int64_t learnedOn(const Player& player, std::int64_t day) {
    // A whole number, as SQLite divides integers without a remainder. A day's row begins with one
    // cure, so nothing is divided by 0; a day without a row gives 0.
    return player.database
        .first<std::int64_t>("SELECT experience / cures FROM lesson_day WHERE player = ? AND day = ?",
                             player.id, day)
        .value_or(0);
}

void tellQuota(const Player& player) {
    const Quota quota = quotaOf(player);
    const auto today = [&](Deed deed) { return std::to_string(timesToday(player, deed)); };
    // The game counts down from when it was last told the time.
    player.send("get_time_resp", {{"now", player.now}});
    player.send("get_limit_data_resp",
                {{"rs",
                  {{"r_time", std::to_string(player.secondsToNextDay())},
                   {"id", std::to_string(PatientFlowRow::of(quota.level)->id)},
                   {"left", std::to_string(quota.left)},
                   {"buy_num", std::to_string(std::max(0, quota.purchases - purchases_untold))},
                   {"extra_num", std::to_string(quota.added_for_gems)},
                   {"hpsn", today(Deed::cured)},
                   {"hpdn", today(Deed::died)},
                   {"hpen", today(Deed::left)},
                   {"hpgn", today(Deed::sent_away)},
                   {"money", today(Deed::fee_earned)},
                   {"learned", std::to_string(learnedOn(player, player.today()))},
                   {"learned_before", std::to_string(learnedOn(player, player.today() - 1))}}}});
}

void sendQuota(Player& player, const Value&) {
    tellQuota(player);
}

// The player's union has risen.
void sendRaised(Player& player, const Value&) {
    // Only reads: the patients themselves are added by raiseQuota.
    player.send("add_union_more_patient_resp", {{"left", std::to_string(quotaOf(player).left)}});
}

void buyPatients(Player& player, const Value& request) {
    const auto number = numberIn(request["tp"], 1, 3);
    Quota quota = quotaOf(player);
    const PatientFlowRow& today = *PatientFlowRow::of(quota.level);
    const Price price = number ? morePatientsPrice(today, *number, quota.purchases) : Price();
    // An unknown offer ends here before anything is paid, and without payment the quota stays
    // untouched.
    if (!number || !pay(player, paidWith(held(player, Count::money), price),
                        price.gems ? Reason::patients_for_gems : Reason::patients_for_money))
        return player.send("add_more_patient_resp", {{"ret", false}});
    // Counted from the level's own quota, without what the union adds, and rounded down: of 30,
    // the offers bring 4, 12 and 7.
    const int patients = today.cap * offers[*number - 1] / 100;
    quota.left += patients;
    quota.added += patients;
    if (price.gems) quota.added_for_gems += patients;
    ++quota.purchases;
    keep(player, quota);
    player.send("add_more_patient_resp", {{"ret", true},
                                          {"tp", std::to_string(*number)},
                                          {"p_num", std::to_string(patients)},
                                          {"buy_num", std::to_string(quota.purchases)}});
}

// Patients who have something besides their illness: a day has only so many.
void tellSpecialPatients(Player& player, const Value&) {
    player.send("speical_patient_count_resp",
                {{"count", std::to_string(timesToday(player, Deed::cured_with_traits))}});
}

void hear(const Player& player, Deed deed, std::int64_t times, int) {
    // Nothing has to be stored for a new level, since quotaOf sees that the kept row belongs to
    // another one.
    if (deed == Deed::level_reached) tellQuota(player);
    // A machine had somebody who would have died: that is told as a rescue alone.
    if (deed == Deed::rescued) lowerQuota(player, static_cast<int>(times));
}

// Databases count these steps, so new ones go at the end and old ones keep their places. The last
// one fills the averages from the days that are still kept, with at most 200 cures as their
// weight.
const Feature quota({
    .name = "quota",
    .tables = {"CREATE TABLE quota (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " day INTEGER NOT NULL, level INTEGER NOT NULL, left INTEGER NOT NULL, added INTEGER NOT NULL,"
               " added_for_gems INTEGER NOT NULL, purchases INTEGER NOT NULL, cured INTEGER NOT NULL)",
               "ALTER TABLE quota DROP COLUMN cured;"
               "CREATE TABLE quota_step (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " step INTEGER NOT NULL, day INTEGER NOT NULL, level INTEGER NOT NULL,"
               " patients INTEGER NOT NULL, PRIMARY KEY (player, step)) WITHOUT ROWID",
               "ALTER TABLE quota ADD COLUMN before INTEGER NOT NULL DEFAULT 0",
               "ALTER TABLE quota DROP COLUMN before",
               "ALTER TABLE quota ADD COLUMN by_union INTEGER NOT NULL DEFAULT 0",
               "CREATE TABLE lesson_day (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " day INTEGER NOT NULL, cures INTEGER NOT NULL, experience INTEGER NOT NULL,"
               " PRIMARY KEY (player, day)) WITHOUT ROWID",
               "CREATE TABLE usual_lesson (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " cures INTEGER NOT NULL, experience REAL NOT NULL);"
               "INSERT INTO usual_lesson SELECT player, min(sum(cures), 200), total(experience) / sum(cures)"
               " FROM lesson_day GROUP BY player"},
    .handlers = {{"add_union_more_patient", sendRaised},
                 {"get_limit_data", sendQuota},
                 {"add_more_patient", buyPatients},
                 {"speical_patient_count", tellSpecialPatients}},
    .hears = hear,
});

}  // namespace

int patientsLeft(const Player& player) {
    return quotaOf(player).left;
}

// The average moves on with each cure, and soon by no more than a 200th of the way: a handful that taught
// much or little decides nothing, whatever the day.
void countLesson(const Player& player, std::int64_t experience, double at_usual_pace) {
    // In the update, cures is still the old count in both places. An average of 100 after 3 cures
    // becomes 100 + 40 / 4 = 110 with a lesson of 140. From 200 cures on the divisor stays at 200.
    // The average takes at_usual_pace, while the day's total takes the experience itself.
    player.database.run(
        "INSERT INTO usual_lesson VALUES (?1, 1, ?2) ON CONFLICT DO UPDATE SET cures = min(cures + 1, 200),"
        " experience = experience + (?2 - experience) / min(cures + 1, 200)",
        player.id, at_usual_pace);
    player.database.run(
        "INSERT INTO lesson_day VALUES (?1, ?2, 1, ?3)"
        " ON CONFLICT DO UPDATE SET cures = cures + 1, experience = experience + ?3",
        player.id, player.today(), experience);
    // Today and yesterday are all that tellQuota asks for.
    player.database.run("DELETE FROM lesson_day WHERE player = ? AND day < ?", player.id, player.today() - 1);
}

// Cuts off the fraction, and gives 0 before the first cure.
std::int64_t usualLesson(const Player& player) {
    return player.database
        .first<std::int64_t>("SELECT CAST(experience AS INTEGER) FROM usual_lesson WHERE player = ?",
                             player.id)
        .value_or(0);
}

// During a challenge, nobody is here who would come on an ordinary day.
void lowerQuota(const Player& player, int patients) {
    Quota quota = quotaOf(player);
    // Then nothing is stored, and the game isn't told anything.
    if (quota.left <= 0 || contestOf(player).stage) return;
    quota.left = std::max(0, quota.left - patients);
    keep(player, quota);
    player.send("update_limit_data_resp", {{"left", std::to_string(quota.left)}});
}

// Once today's row is stored, quotaOf doesn't ask the union again, so a rise has to be added here.
// It goes into by_union as well, or countPatients would refuse the patients whom left allows. The
// game gets no message from here.
void raiseQuota(const Player& player, int patients) {
    Quota quota = quotaOf(player);
    quota.left += patients;
    quota.by_union += patients;
    keep(player, quota);
}

// One row with this disease is enough, if the player's level has unlocked it.
bool comes(const Player& player, int disease) {
    const auto level = held(player, Count::level);
    return std::ranges::any_of(PatientRow::all(), [&](const PatientRow& patient) {
        return patient.disease == disease && patient.unlock_level <= level;
    });
}

// Those who were in the hospital when the day began come on top, and so do those of contests.
bool countPatients(const Player& player, int step, int patients) {
    const Quota quota = quotaOf(player);
    const PatientFlowRow& flow = *PatientFlowRow::of(quota.level);
    // Each step has one row. When it is from another day or level it counts as 0, and the new
    // count replaces it below.
    const int counted = patients + player.database
                                       .first<int>(
                                           "SELECT patients FROM quota_step WHERE player = ? AND"
                                           " step = ? AND day = ? AND level = ?",
                                           player.id, step, quota.day, quota.level)
                                       .value_or(0);
    // Whoever has left the union keeps what the row holds, and whoever has joined one since gets
    // its patients at once.
    const int by_union = std::max(quota.by_union, patientsByUnion(player));
    const int ordinary = flow.cap + by_union + quota.added + flow.max;
    // With a cap of 30, 5 by the union, 10 bought and a max of 8, a step may reach 53. The 54th
    // needs room among the patients of contests, which are looked up only then. A refused count
    // isn't stored, so a smaller one may still pass afterwards.
    if (counted > ordinary && counted > ordinary + contestPatients(player)) return false;
    player.database.run("INSERT OR REPLACE INTO quota_step VALUES (?, ?, ?, ?, ?)", player.id, step,
                        quota.day, quota.level, counted);
    return true;
}

}  // namespace server
