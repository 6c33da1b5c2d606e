// Runes: what runs for a while, and two that act at once.
#include <algorithm>
#include <string>

#include "data/items.h"
#include "data/possessions.h"
#include "data/prices.h"
#include "server/boosts.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/litter.h"
#include "server/staff.h"
#include "server/stock.h"
#include "server/why.h"

namespace server {
namespace {

// A rune also counts as running while its twin does, so startRune() turns down either of the two
// as long as one of them lasts.
bool isRunning(const Player& player, int rune) {
    return std::ranges::any_of(
        running(player), [rune](const Boost& boost) { return boost.id == rune || boost.id == twinOf(rune); });
}

// One from the bag, or else from the shop.
bool take(const Player& player, const RuneRow& rune) {
    // The shop is asked only when the bag holds none, so nobody pays gems for a rune they own. The
    // deed counts only if one was really taken.
    const bool taken = inStock(player, rune.id) > 0
                           ? exchange(player, {{item(rune.id), -1}}, Reason::none)
                           : pay(player, priceIn(gem_item, rune.need_gem, rate(player, perk::booster_price)),
                                 Reason::rune_bought);
    if (taken) did(player, Deed::rune_used);
    return taken;
}

void startRune(Player& player, const Value& request) {
    const auto* const rune = rowIn<RuneRow>(request["r_id"]);
    // take() stands last in this chain: an unknown rune, or one without a duration, ends it before
    // anything is used up or paid.
    const bool done = rune && rune->time > 0 &&
                      (!isRunning(player, rune->id) || refuse(player, Why::booster_runs)) &&
                      take(player, *rune);
    if (done) start(player, rune->id, rune->time);
    // This one also does at its start what energy_drink does in useAtOnce(), but without counting
    // Deed::energy_drunk.
    if (done && rune->id == hour_drink) refreshAll(player);
    player.send("rune_create_resp", {{"result", done}, {"r_id", request["r_id"]}});
}

// The game shows how the floor is swept or the staff wakes up; it is so even if the answer never reaches it.
void useAtOnce(Player& player, const Value& request) {
    const auto* const rune = rowIn<RuneRow>(request["item_id"]);
    // Only these two get as far as take(). Any other rune would be used up here without having an
    // effect.
    const bool done = rune && (rune->id == whirlwind || rune->id == energy_drink) && take(player, *rune);
    if (done && rune->id == whirlwind) sweepAll(player);
    if (done && rune->id == energy_drink) {
        refreshAll(player);
        did(player, Deed::energy_drunk);
    }
    player.send("get_item_consume_resp", {{"result", done ? "1" : "0"}, {"item_id", request["item_id"]}});
}

void sendRunning(Player& player, const Value&) {
    Value list = Value::table();
    for (const auto& [id, ends] : running(player)) {
        // What runs without a row among the runes is left out of this answer.
        if (RuneRow::get(id)) list.set(id, std::to_string(ends));
    }
    player.send("get_rune_list_resp", {{"rs", std::move(list)}});
}

const Feature runes({
    .name = "runes",
    .handlers = {{"rune_create", startRune}, {"get_item_consume", useAtOnce}, {"get_rune_list", sendRunning}},
});

}  // namespace
}  // namespace server
