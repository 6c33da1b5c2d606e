// Gems that are turned into coins, and those that the game spends on what has no request of its own.
#include <algorithm>
#include <string>

#include "data/items.h"
#include "server/absence.h"
#include "server/emergencies.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/treatment.h"

namespace server {
namespace {

void buyMoney(Player& player, const Value& request) {
    const auto* pack = rowIn<CoinPackRow>(request["num"]);
    if (!pack ||
        !exchange(player, {{Count::gems, -pack->gem}, {Count::money, pack->money}}, Reason::money_bought))
        return player.send("gold_convert_money_resp", {{"result", false}});
    player.send("gold_convert_money_resp", {{"result", true}, {"num", pack->money}});
}

// The waits that gems end, by the number that the request gives each.
struct Wait {
    int number;
    Reason reason;
    // What a wait of unknown length costs, the game works out: then this is the least.
    bool at_least = false;
};
constexpr int retried_emergency = 1, other_emergencies = 2, skipped_treatment = 5, doubled_earnings = 6;
constexpr Wait waits[] = {{3, Reason::blocked_room_skipped},
                          {4, Reason::rescuer_skipped, true},
                          {skipped_treatment, Reason::blocked_room_skipped}};

bool endWait(const Player& player, int number, const Value& gems) {
    const auto* const wait = std::ranges::find(waits, number, &Wait::number);
    if (wait == std::end(waits)) return false;
    const int price = wait->at_least ? numberIn(gems, 1, 9999).value_or(1) : 1;
    if (!exchange(player, {{Count::gems, -price}}, wait->reason)) return false;
    if (number == skipped_treatment) freeStep(player);
    return true;
}

void spendGems(Player& player, const Value& request) {
    const int purpose = request["tp"].whole();
    const bool paid = purpose == retried_emergency   ? payRetry(player)
                      : purpose == other_emergencies ? dealBatches(player)
                      : purpose == doubled_earnings  ? doubleEarnings(player)
                                                     : endWait(player, purpose, request["num"]);
    player.send("use_gem_resp", {{"rs", paid}, {"tp", request["tp"]}});
}

const Feature gems({
    .name = "gems",
    .handlers = {{"gold_convert_money", buyMoney}, {"use_gem", spendGems}},
});

}  // namespace
}  // namespace server
