// What a hospital earns while nobody plays. It is reckoned once, when the player comes back, and waits until
// it is taken.
#include "server/absence.h"

#include <limits>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "data/absence.h"
#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/quota.h"
#include "server/records.h"
#include "server/rooms.h"
#include "server/staff.h"
#include "server/waiting_earnings.h"
#include "server/welcome.h"
#include "server/why.h"

namespace server {
namespace {

// --- What the hospital does by itself, unless its player doesn't want that.

bool isOn(const Player& player) {
    // The table has rows only for players who have switched this off, so somebody without a row
    // counts as on.
    return !player.database.has("SELECT 1 FROM closed_at_night WHERE player = ?", player.id);
}

// Handles the request to switch. When the number read is neither 0 nor 1, nothing changes, and the
// answer still tells the mode in force, because it is read back from the table.
void changeMode(Player& player, const Value& request) {
    const auto mode = numberIn(request["mode"], 0, 1);
    if (mode == 0) player.database.run("INSERT OR IGNORE INTO closed_at_night VALUES (?)", player.id);
    if (mode == 1) player.database.run("DELETE FROM closed_at_night WHERE player = ?", player.id);
    player.send("offline_mode_resp", {{"mode", isOn(player) ? "1" : "0"}});
}

// Takes a picture of the hospital as it is now, for earnedDuring(). Both settle() and
// coinsByTomorrow() use it, so the forecast and the real earnings rest on the same facts.
UnattendedHospital hospitalOf(const Player& player) {
    UnattendedHospital hospital;
    hospital.lesson = usualLesson(player);
    for (const Room& room : roomsOf(player)) {
        if (room.stands(player.now)) hospital.addRoom(room.type, room.level);
    }
    for (const Member& member : staffOf(player)) hospital.professions.insert(kindOf(member).tp);
    for (const int disease : subjectsOf(player, Deed::cured)) {
        const auto cured = times(player, Deed::cured, disease);
        // In whole percent, rounded down: 7 cured of 9 gone give 700 / 9 = 77. This needs
        // patientsGone() to be above zero for a disease that has been cured.
        hospital.cure_rates[disease] = static_cast<int>(cured * 100 / patientsGone(player, disease));
    }
    return hospital;
}

// --- What it has earned.

bool pay(const Player& player) {
    // Nothing waits once the row is gone, so taking the same earnings a second time ends here.
    const auto waiting = waitingFor(player);
    if (!waiting) return refuse(player, Why::was_taken_before);
    const Earnings earned = waiting->earnings();
    const int times = waiting->doubled ? 2 : 1;
    std::vector<Change> gains = {{Count::money, earned.money * times},
                                 {Count::experience, earned.experience * times}};
    for (const auto* const items : {&earned.gear, &earned.things}) {
        for (const auto& [id, number] : *items) gains.push_back({item(id), number * times});
    }
    // The row is deleted only after the exchange has succeeded. If that fails, the earnings go on
    // waiting and can be taken later.
    if (!exchange(player, gains, Reason::granted)) return false;
    player.database.run("DELETE FROM absence WHERE player = ?", player.id);
    did(player, Deed::offline_earnings_taken);
    return true;
}

// Whoever is led through their first minutes has nothing to leave alone. What was not taken the last time is
// still there.
void settle(const Player& player) {
    // These two calls stand before the early return, so that they also happen for those who earn
    // nothing: after a short absence, below level 2, or with the mode switched off.
    const std::int64_t seconds = comeBack(player);
    restFor(player, seconds);
    const auto level = static_cast<int>(held(player, Count::level));
    if (seconds < Absence::shortest || level < 2 || !isOn(player)) return;
    constexpr int most = std::numeric_limits<int>::max();
    // The random number is drawn once, here. What is stored is the outcome, so looking at the
    // earnings again doesn't draw anew.
    const Absence absence = {player.world.random.between(1, most), seconds, level, patientsLeft(player)};
    Earnings earned = earnedDuring(absence, hospitalOf(player));
    if (!earned.came) return;
    // These cures are recorded at the return, whether or not the player ever takes the earnings.
    for (const auto& [disease, patients] : earned.diseases)
        did(player, Deed::cured_alone, patients.cured, disease);
    auto before = waitingFor(player);
    // Nothing is doubled twice: whoever has paid for it has it now, and the new one waits.
    if (before && before->doubled && pay(player)) before.reset();
    // There is one row for each player, so what still waits is added to the new earnings. 3600
    // seconds that wait and 7200 new ones become 10800.
    if (before) earned.add(before->earnings());
    constexpr std::int64_t a_night = 4 * 3600;
    // The day moves to today only if this absence alone lasted four hours. Two of three hours each
    // add up to six, yet the earlier day stays.
    const std::int64_t day_before = before ? before->day : 0;
    // The values go by position, in the order of the columns that the steps in .tables leave
    // behind: player, seconds, level, earned, doubled, day.
    player.database.run("INSERT OR REPLACE INTO absence VALUES (?, ?, ?, ?, 0, ?)", player.id,
                        seconds + (before ? before->seconds : 0), level, serialize(earned.record()),
                        seconds >= a_night ? player.today() : day_before);
}

// When nothing waits, no answer is sent.
void tell(Player& player, const Value&) {
    const auto waiting = waitingFor(player);
    if (waiting)
        player.send("offline_resp", {{"time", std::to_string(waiting->seconds)},
                                     {"level", std::to_string(waiting->level)},
                                     {"gem", waiting->doubled},
                                     {"rt", waiting->earned}});
}

void take(Player& player, const Value&) {
    player.send("offline_reward_resp", {{"ret", pay(player)}});
}

const Feature absence({
    .name = "absence",
    .tables =
        {"CREATE TABLE absence (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " seconds INTEGER NOT NULL, level INTEGER NOT NULL, left INTEGER NOT NULL, earned TEXT NOT NULL,"
         " settled INTEGER NOT NULL, doubled INTEGER NOT NULL);"
         "CREATE TABLE closed_at_night (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE)",
         "ALTER TABLE absence ADD COLUMN luck INTEGER NOT NULL DEFAULT 0",
         "ALTER TABLE absence DROP COLUMN left;"
         "ALTER TABLE absence DROP COLUMN settled;"
         "ALTER TABLE absence DROP COLUMN luck",
         "ALTER TABLE absence ADD COLUMN day INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"offline", tell}, {"offline_reward", take}, {"offline_mode", changeMode}},
    .comes = settle,
});

}  // namespace

// A forecast that stores nothing. A hospital that is switched off gives no value, which is not the
// same as a forecast of 0.
std::optional<std::int64_t> coinsByTomorrow(const Player& player) {
    if (!isOn(player)) return std::nullopt;
    // A new day lets in as many as can come.
    const Absence half_a_day = {.seconds = seconds_a_day / 2,
                                .level = static_cast<int>(held(player, Count::level)),
                                .left = std::numeric_limits<int>::max()};
    const auto waiting = waitingFor(player);
    return earnedDuring(half_a_day, hospitalOf(player)).money +
           (waiting && !waiting->doubled ? waiting->earnings().money : 0);
}

bool doubleEarnings(const Player& player) {
    // The order of the conditions matters. The first must fail when nothing waits, because the
    // later ones look into the earnings; the gems are paid after both checks, and the mark is set
    // only once they are paid.
    const auto waiting = waitingFor(player);
    return ((waiting && !waiting->doubled) || refuse(player, Why::was_taken_before)) &&
           (!waiting->earnings().isEmpty() || refuse(player, Why::has_changed)) &&
           exchange(player, {{Count::gems, -doublingPrice(waiting->earnings().came, waiting->level)}},
                    Reason::none) &&
           player.database.run("UPDATE absence SET doubled = 1 WHERE player = ?", player.id);
}

}  // namespace server
