#include "server/boosts.h"

#include <algorithm>
#include <iterator>

#include "data/items.h"
#include "server/feature.h"

namespace server {
namespace {

// Moods, morale and cure values, which they raise by points.
constexpr int added[] = {perk::laughter.booster,   perk::morale.booster,  perk::morale.other_booster,
                         perk::more_cure.activity, perk::energy.activity, perk::cheer.activity};

const Feature boosts({
    .name = "boosts",
    .tables = {"CREATE TABLE boost (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " id INTEGER NOT NULL, ends INTEGER NOT NULL, PRIMARY KEY (player, id)) WITHOUT ROWID"},
});

}  // namespace

int rate(const Player& player, int boost) {
    const auto ends = player.database.first<std::int64_t>(
        "SELECT ends FROM boost WHERE player = ? AND id = ?", player.id, boost);
    const auto* const rune = vexa_table_rune::get_data(boost);
    if (rune && ends.value_or(0) > player.now) return rune->num;
    return std::ranges::find(added, boost) == std::end(added) ? 100 : 0;
}

Rate rate(const Player& player, const Perk& perk) {
    return perk.rate([&player](int boost) { return rate(player, boost); });
}

std::vector<Boost> running(const Player& player) {
    return player.database.all<Boost>("SELECT id, ends FROM boost WHERE player = ? AND ends > ?", player.id,
                                      player.now);
}

void start(const Player& player, int boost, int seconds) {
    player.database.run("INSERT OR REPLACE INTO boost VALUES (?, ?, ?)", player.id, boost,
                        player.now + seconds);
}

}  // namespace server
