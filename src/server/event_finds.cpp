// What cured patients bring while an event of the year runs: points for the party, moon cakes, and socks at
// Christmas.
#include <algorithm>
#include <cmath>

#include "data/items.h"
#include "data/patients.h"
#include "server/deeds.h"
#include "server/event_purse.h"
#include "server/feature.h"
#include "server/seasons.h"

namespace server {
namespace {

// docs/balance.md tells what these come to.
constexpr std::int64_t guests_a_day = 200, points_for_one = 2;
constexpr int cakes_for_one = 5;

void hear(const Player& player, Deed deed, std::int64_t times, int disease) {
    if (deed != Deed::cured) return;
    if (runs(player, Season::party)) {
        const auto before = timesToday(player, Deed::cured) - times;
        const auto points = points_for_one * std::min(times, guests_a_day - before);
        if (points > 0 && collect(player, Season::party, points))
            player.send("update_party_score_resp",
                        {{"add_score", std::to_string(points)},
                         {"cur_score", std::to_string(collectedBy(player, Season::party)[0])}});
    }
    if (disease == festival_disease && runs(player, Season::mid_autumn) &&
        didAgain(player, Deed::festival_patient_cured, festival_patients_a_day)) {
        collect(player, Season::mid_autumn, cakes_for_one);
        player.send("zqactive_data_updte_resp",
                    {{"today_num", std::to_string(timesToday(player, Deed::festival_patient_cured))}});
    }
}

// The game sees who leaves one: about every fifth does. The more there are, the less is left to luck.
void findSock(Player& player, const Value& request) {
    constexpr double one_in = 5, by_luck = 4;
    const double expected = static_cast<double>(timesToday(player, Deed::cured)) / one_in;
    const double most = by_luck + expected + std::min(expected, 4 * std::sqrt(expected));
    if (request["id"].whole() != christmas_sock || !runs(player, Season::christmas) ||
        !didAgain(player, Deed::sock_found, static_cast<std::int64_t>(most)))
        return;
    collect(player, Season::christmas, 1);
}

const Feature event_finds({
    .name = "event_finds",
    .handlers = {{"festival_drop", findSock}},
    .hears = hear,
});

}  // namespace
}  // namespace server
