/*
 * Tells how strong a boost is, from two sources: the activity that the almanac runs for everybody,
 * and the rows that start writes for one player. An activity wins over a rune, and where neither
 * runs there is a neutral value. The rate of a perk is put together from those of its boosts, and
 * the arrival period follows from the rate of a perk. Rates go by player.done, while the lists and
 * start go by player.now.
 */
#include "server/boosts.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <string>

#include "data/care_rules.h"
#include "data/items.h"
#include "data/occasion_levels.h"
#include "server/feature.h"
#include "server/hospital.h"

namespace server {
namespace {

// Moods, morale and cure values, which they raise by points.
constexpr int added[] = {perk::laughter.booster,   perk::morale.booster,  perk::morale.other_booster,
                         perk::more_cure.activity, perk::energy.activity, perk::cheer.activity};

// What is better for everybody, as far as the hospital is large enough for it.
std::optional<Edition> activityFor(const Player& player, std::int64_t time) {
    const auto now = player.world.almanac.running(Occasion::activity, time);
    const auto level = static_cast<int>(held(player, Count::level));
    // Both the list and the rates pass through here, so a hospital that is too small neither sees
    // the activity nor gains from it.
    return now && isOfUse(now->activity, level) ? now : std::nullopt;
}

void sendActivities(Player& player, const Value&) {
    Value list = Value::table();
    if (const auto now = activityFor(player, player.now))
        list.set(std::to_string(now->activity), {{"id", now->activity},
                                                 {"start_time", now->begins},
                                                 {"stop_time", now->ends},
                                                 {"num", now->strength}});
    player.send("get_carnival_list_resp", {{"state", "1"}, {"rs", std::move(list)}});
}

// The game asks for the list when another one runs.
void tellOfActivity(World& world, const Edition&) {
    // The edition that is handed in doesn't matter: the almanac is asked again, so one function
    // serves all three moments. Where nothing runs, the message is empty. It goes out whatever the
    // level, and the list fetched afterwards leaves out what is of no use.
    const auto now = world.almanac.running(Occasion::activity, world.now);
    Value message = Value::table();
    if (now) message = {{"rs", "1"}, {"c_id", Value::list({now->activity})}};
    world.sendToAll("check_carnival_resp", message);
}

const Feature boosts({
    .name = "boosts",
    .tables = {"CREATE TABLE boost (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " id INTEGER NOT NULL, ends INTEGER NOT NULL, PRIMARY KEY (player, id)) WITHOUT ROWID"},
    .handlers = {{"get_carnival_list", sendActivities}},
    .holds = {{Occasion::activity, tellOfActivity, tellOfActivity, tellOfActivity}},
});

}  // namespace

int rate(const Player& player, int boost) {
    // What was done while it ran has its share, however late it is told.
    const auto activity = activityFor(player, player.done);
    // It takes the place of a rune with the same number; the two don't add up.
    if (activity && activity->activity == boost) return activity->strength;
    const auto ends = player.database.first<std::int64_t>(
        "SELECT ends FROM boost WHERE player = ? AND id = ?", player.id, boost);
    const auto* const rune = RuneRow::get(boost);
    // In the second of its end a rune is over. A boost without a row counts as ended at 0.
    if (rune && ends.value_or(0) > player.done) return rune->num;
    // The value that changes nothing: 100 percent for a factor, 0 points for what is added.
    return std::ranges::find(added, boost) == std::end(added) ? 100 : 0;
}

Rate rate(const Player& player, const Perk& perk) {
    return perk.rate([&player](int boost) { return rate(player, boost); });
}

int shortestArrivalPeriod(const Player& player, int frequency, std::int64_t begun) {
    const auto periodAt = [&](std::int64_t time) {
        // Rates depend on the time that a Player carries, so another moment is asked about through
        // a second Player made for it.
        const Player then(player.world, player.id, time);
        return arrivalPeriod(frequency, rate(then, perk::time_between_patients));
    };
    // A period of 40 now and 25 at the beginning gives 25. It is at least 1, however strong the
    // boosts are.
    return std::max(1, std::min(periodAt(player.now), periodAt(begun)));
}

std::vector<Boost> running(const Player& player) {
    return player.database.all<Boost>("SELECT id, ends FROM boost WHERE player = ? AND ends > ?", player.id,
                                      player.now);
}

void start(const Player& player, int boost, int seconds) {
    // The key is player and boost, so the old row is replaced: with 600 seconds left, a start for
    // 3600 ends 3600 from now, not 4200.
    player.database.run("INSERT OR REPLACE INTO boost VALUES (?, ?, ?)", player.id, boost,
                        player.now + seconds);
}

}  // namespace server
