// The calendar: a present for each day on which the player comes, thirty in a round.
#include <algorithm>
#include <string>

#include "data/quests.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/mail.h"

namespace server {
namespace {

using Presents = LoginDayRow;

// Days on which the player has come, ever.
int daysOf(const Player& player) {
    return static_cast<int>(times(player, Deed::day_played));
}

int dayOf(int days) {
    // Counts from 1 to 30: day 30 stays 30 and day 31 is 1 again. For 0 days it gives 0, as -1 %
    // 30 is -1, and so no day of the calendar.
    return (days - 1) % Presents::days + 1;
}
int roundOf(int days) {
    // Days 1 to 30 are round 1, day 31 begins round 2, and after the last round the first comes
    // again.
    return (days - 1) / Presents::days % Presents::rounds + 1;
}

std::vector<int> takenBy(const Player& player) {
    return player.database.all<int>("SELECT day FROM calendar_present WHERE player = ?", player.id);
}

// A new round begins with an empty calendar. What was left in the last one is the player's all the same.
void turnOver(const Player& player, int last_round) {
    constexpr int about_it = 10103;
    const auto taken = takenBy(player);
    // The letter goes only to those who have left something; a full calendar is just emptied.
    if (taken.size() < Presents::days) sendLetter(player, {about_it});
    for (int day = 1; day <= Presents::days; ++day) {
        if (std::ranges::count(taken, day)) continue;
        // The rows are numbered by round and day: day 7 of round 2 is 2007.
        const auto& present = *Presents::get(last_round * 1000 + day);
        exchange(player, {{item(present.reward_type), present.reward_count}}, Reason::none);
    }
    // The table knows days but no rounds, so the old ones must go before the new round begins.
    // They go last here, because the loop needs to know what was taken.
    player.database.run("DELETE FROM calendar_present WHERE player = ?", player.id);
}

void come(const Player& player) {
    // Read before today is counted, so it still belongs to the round that ends: if it is 30, today
    // is the 31st day and round 1 is settled.
    const int days = daysOf(player);
    // didAgain stands first so that it is called whatever the day is. It also keeps the turn of
    // the round from being repeated within a day.
    if (didAgain(player, Deed::day_played, 1) && days > 0 && dayOf(days) == Presents::days)
        turnOver(player, roundOf(days));
}

void tellCalendar(const Player& player, const Value& login = {}) {
    const int days = daysOf(player);
    std::vector<Value> record(Presents::days, 0);
    // Days begin at 1 and the record at 0: a present taken on day 3 marks entry 2.
    for (const int day : takenBy(player)) record[static_cast<std::size_t>(day) - 1] = 1;
    player.send(
        "daily_login_resp",
        {{"rs", {{"day", dayOf(days)}, {"round", roundOf(days)}, {"record", Value::list(std::move(record))}}},
         {"login", login}});
}

void sendCalendar(Player& player, const Value& request) {
    // Today has to be counted first, or the first request of a day would show yesterday's
    // calendar.
    come(player);
    tellCalendar(player, request["login"]);
}

void takePresent(Player& player, const Value& request) {
    constexpr const char *paid = "1", *refused = "-1", *taken_before = "-2";
    // Whatever the game believed, it sees how things are now.
    const auto answer = [&](const char* result) {
        tellCalendar(player);
        player.send("daily_login_reward_resp", {{"ret", result}});
    };
    const int days = daysOf(player);
    // On day 12 of a round, days 1 to 12 can be fetched, also those that were left out, but none
    // that is still to come. Who has no day yet gets nothing.
    const auto day = days ? numberIn(request["day"], 1, dayOf(days)) : std::nullopt;
    if (!day) return answer(refused);
    if (std::ranges::count(takenBy(player), *day)) return answer(taken_before);
    const auto& present = *Presents::get(roundOf(days) * 1000 + *day);
    // The day is noted only after the present has been given, so whoever is refused can try again.
    if (!exchange(player, {{item(present.reward_type), present.reward_count}}, Reason::none))
        return answer(refused);
    player.database.run("INSERT INTO calendar_present VALUES (?, ?)", player.id, *day);
    did(player, Deed::gift_taken);
    // The count includes the present just noted. It reaches 30 once in a round, because a day
    // already taken has ended above.
    if (takenBy(player).size() == Presents::days) did(player, Deed::calendar_filled);
    tellCalendar(player);
    player.send("daily_login_reward_resp", {{"ret", paid},
                                            {"item", std::to_string(present.reward_type)},
                                            {"num", std::to_string(present.reward_count)}});
}

// The minute calls come as well, so that a day counts even if the player doesn't open the
// calendar.
const Feature calendar({
    .name = "calendar",
    .tables = {"CREATE TABLE calendar (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " day INTEGER NOT NULL, days INTEGER NOT NULL);"
               "CREATE TABLE calendar_present (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " day INTEGER NOT NULL, PRIMARY KEY (player, day)) WITHOUT ROWID",
               "DROP TABLE calendar"},
    .handlers = {{"daily_login", sendCalendar}, {"daily_login_reward", takePresent}},
    .minute = come,
});

}  // namespace
}  // namespace server
