// How far a player is in the tutorial, and the way out for whoever can't pay for a cure.
#include "server/tutorial.h"

#include "data/next_cure.h"
#include "data/patients.h"
#include "data/prices.h"
#include "data/progress.h"
#include "server/bills.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/mail.h"
#include "server/recruiting.h"
#include "server/rooms.h"
#include "server/staff.h"
#include "server/union.h"
#include "server/why.h"

namespace server {
namespace {

void tellStep(Player& player, const Value&) {
    const auto step = player.database.first<int>("SELECT step FROM tutorial WHERE player = ?", player.id);
    player.send("get_newbie_progress_resp", {{"prog", step.value_or(0)}});
}

void rememberStep(Player& player, const Value& request) {
    const auto step = numberIn(request["num"], tutorial_begins, tutorial_is_over);
    if (!step) return;
    player.database.run(
        "INSERT INTO tutorial VALUES (?, ?) ON CONFLICT DO UPDATE SET step = max(step, excluded.step)",
        player.id, *step);
}

// The game then connects anew, and finds a new hospital.
void startOver(Player& player, const Value&) {
    const bool may = !unionOf(player) || refuse(player, Why::is_in_a_union);
    if (may) {
        did(player, Deed::hospital_given_up);
        found(player);
    }
    player.send("reset_game_resp", {{"result", may}});
}

NextCure missingIn(const Player& player, bool is_first) {
    RoomsAndStaff there;
    for (const Room& room : roomsOf(player)) there.rooms.insert(room.type);
    for (const Member& member : staffOf(player)) ++there.people[kindOf(member).tp];
    return missingForNextCure(there, static_cast<int>(held(player, Count::level)), is_first);
}

// Money or places for staff went elsewhere, and no longer do for the first cure.
bool isStuck(const Player& player) {
    const auto level = static_cast<int>(held(player, Count::level));
    if (level > 1 || held(player, Count::patients_cured)) return false;
    const NextCure missing = missingIn(player, true);
    const int people = missing.headcount();
    const long long price = missing.priceOfRooms() + 1LL * people * leastWages(player).lowest;
    return staffSize(player) + people > PatientFlowRow::of(level)->max_staff ||
           gemsForMoney(price - held(player, Count::money)) > held(player, Count::gems);
}

// Whoever has given up later what every hospital lives on, and can't pay for it any more, gets the coins that
// are missing. Once a day: what they buy isn't always that.
void helpUp(const Player& player) {
    constexpr int words = 10258;
    // With the price of all that can be missing, nobody needs a closer look.
    constexpr int everything = 46000;
    if (held(player, Count::level) < 2 || held(player, Count::money) >= everything) return;
    const NextCure missing = missingIn(player, false);
    // Not everybody with so few stars works for so little.
    const auto [lowest, highest] = leastWages(player);
    const long long people = missing.headcount();
    const long long price = missing.priceOfRooms() + people * lowest;
    if (price <= held(player, Count::money) ||
        !player.database.run("INSERT INTO helped_up VALUES (?, ?) ON CONFLICT DO UPDATE"
                             " SET day = excluded.day WHERE day <> excluded.day",
                             player.id, player.today()))
        return;
    long long coins = price + people * (highest - lowest);
    // A debt is settled first, as soon as there is enough for it: a larger one leaves them alone.
    if (const auto debt = debtOf(player); debt <= coins) coins += debt;
    exchange(player, {{Count::money, coins - held(player, Count::money)}}, Reason::granted);
    sendLetter(player, {.words = words});
    if (people) bringApplicants(player);
}

const Feature tutorial({
    .name = "tutorial",
    .tables = {"CREATE TABLE tutorial (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " step INTEGER NOT NULL)",
               "CREATE TABLE helped_up (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " day INTEGER NOT NULL)"},
    .handlers = {{"get_newbie_progress", tellStep},
                 {"set_newbie_progress", rememberStep},
                 {"reset_game", startOver}},
    .minute = helpUp,
});

}  // namespace

// All that stands there was bought out of the first purse: a new one is worth more.
void helpOut(const Player& player) {
    constexpr int words = 10112;
    if (!isStuck(player)) return;
    found(player);
    sendLetter(player, {.words = words});
}

}  // namespace server
