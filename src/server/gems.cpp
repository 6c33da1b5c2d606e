// Gems that are turned into coins, and gems that end a wait which only the game knows of.
#include <algorithm>
#include <string>

#include "data/items.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/treatment.h"

namespace server {
namespace {

void buyMoney(Player& player, const Value& request) {
    const auto* pack = rowIn<vexa_table_money>(request["num"]);
    if (!pack ||
        !exchange(player, {{Count::gems, -pack->gem}, {Count::money, pack->money}}, Reason::money_bought))
        return player.send("gold_convert_money_resp", {{"result", false}});
    player.send("gold_convert_money_resp", {{"result", true}, {"num", pack->money}});
}

// What gems are spent on, by the number that the request gives it.
struct Purpose {
    int number;
    Reason reason;
    int price;
    // What a wait of unknown length costs, the game works out: then this is the least.
    bool at_least = false;
};
constexpr int treatment_skipped = 5;
constexpr Purpose purposes[] = {
    {1, Reason::emergency_retried, 15},
    {2, Reason::emergency_refreshed, 20},
    {3, Reason::blocked_room_skipped, 1},
    {4, Reason::rescuer_skipped, 1, true},
    {treatment_skipped, Reason::blocked_room_skipped, 1},
};

void spendGems(Player& player, const Value& request) {
    bool paid = false;
    const auto* const purpose = std::ranges::find(purposes, request["tp"].integer(), &Purpose::number);
    if (purpose != std::end(purposes)) {
        const int most = purpose->at_least ? 9999 : purpose->price;
        const int price = numberIn(request["num"], purpose->price, most).value_or(purpose->price);
        paid = exchange(player, {{Count::gems, -price}}, purpose->reason);
    }
    if (paid && purpose->number == treatment_skipped) freeStep(player);
    player.send("use_gem_resp", {{"rs", paid}, {"tp", request["tp"]}});
}

const Feature gems({
    .name = "gems",
    .handlers = {{"gold_convert_money", buyMoney}, {"use_gem", spendGems}},
});

}  // namespace
}  // namespace server
