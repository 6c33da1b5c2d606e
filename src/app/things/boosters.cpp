// What of the player's things works for a while.
#include <algorithm>
#include <cmath>
#include <iterator>
#include <string>

#include "app/app.h"
#include "app/events/bonus_days.h"
#include "app/prices/paying.h"
#include "app/server_link.h"
#include "app/things/belongings.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/items.h"
#include "data/perks.h"
#include "data/possessions.h"
#include "framework/serialize.h"

// With an end at 1000 and a server time of 940 this is 60; after the end it stays 0.
int Booster::left() const {
    return static_cast<int>(std::max<std::int64_t>(0, ends - app().server_time));
}

std::vector<Booster> Belongings::running() const {
    std::vector<Booster> now;
    std::ranges::copy_if(boosters_, std::back_inserter(now), [](const auto& one) { return one.left() > 0; });
    return now;
}

// A booster that has ended can still be in the list, hence the look at left(). The pointer goes
// into the list itself, so it must not be kept once boosters are added or forgotten.
const Booster* Belongings::boosterOn(int rune) const {
    const auto found = std::ranges::find(boosters_, rune, &Booster::id);
    return found != boosters_.end() && found->left() > 0 ? &*found : nullptr;
}

bool Belongings::isBoosterOn(int rune) const {
    return boosterOn(rune) || boosterOn(twinOf(rune));
}

double Belongings::effectOf(int rune) const {
    // The row is null both when the booster doesn't run and when the table doesn't know it, so one
    // test below covers both.
    const auto* const row = boosterOn(rune) ? RuneRow::get(rune) : nullptr;
    const bool gives_points = isMoodRune(rune);
    if (!row) return gives_points ? 0 : 1;
    // For a booster that isn't a mood rune, a num of 150 gives the factor 1.5.
    const double value = gives_points ? row->num : row->num / 100.0;
    // More than double is a slip of the tables.
    return value > 2 ? 1 : value;
}

std::map<int, int> Belongings::effects() const {
    std::map<int, int> now;
    // Turns a factor back into percent. It is rounded because 1.15 * 100 comes out just below 115
    // and a plain cast would make it 114.
    for (const Booster& one : running())
        now[one.id] = static_cast<int>(std::lround(effectOf(one.id) * (isMoodRune(one.id) ? 1 : 100)));
    return now;
}

// The rune must be in the table, as its row is read unchecked; startBooster and useAtOnce look
// that up before they come here through canPay.
Price Belongings::priceOf(int rune) {
    return priceIn(gem_item, RuneRow::get(rune)->need_gem,
                   BonusDays::getInstance().rate(perk::booster_price));
}

// Gems are asked about when none is in stock, so owning one is enough for a player without gems.
bool Belongings::canPay(int rune) const {
    return inStock(rune) > 0 || hasGems(priceOf(rune).gems);
}

// True means that the request went out. The effect waits for onItemConsume.
bool Belongings::useAtOnce(int rune) {
    if (!RuneRow::get(rune) || !canPay(rune)) return false;
    sendOnce("get_item_consume", {{"item_id", std::to_string(rune)}, {"item_num", "1"}});
    return true;
}

void Belongings::onItemConsume(const Value& message) {
    if (message["result"].text() == "1") used(message["item_id"].whole());
}

bool Belongings::startBooster(int rune) {
    constexpr int runs_already = 600271;
    if (!RuneRow::get(rune)) return false;
    // A running twin blocks the start as well.
    if (isBoosterOn(rune)) {
        toast(runs_already);
        return false;
    }
    if (!canPay(rune)) return false;
    sendOnce("rune_create", {{"r_id", std::to_string(rune)}});
    return true;
}

void Belongings::askForBoosters() const {
    ServerLink::getInstance().send("get_rune_list");
}

void Belongings::forgetBoosters() {
    boosters_.clear();
    changed();
}

// A rune that runs already, or whose twin does, is left alone with the end it has, so asking for
// the list again doesn't fire started twice.
void Belongings::add(int rune, std::int64_t ends, bool is_new) {
    const auto* const row = RuneRow::get(rune);
    if (!row || isBoosterOn(rune)) return;
    // Boosters that have ended go before the new one is added, or boosterOn would find the old
    // record of the same rune first.
    std::erase_if(boosters_, [](const Booster& one) { return one.left() == 0; });
    boosters_.push_back({rune, row->time, ends});
    // Listeners get a copy, because one of them might change the list while the signal runs.
    const Booster record = boosters_.back();
    started(record, is_new);
}

void Belongings::onRuneList(const Value& message) {
    for (const auto& [rune, ends] : unserialize(message["rs"])) add(rune.whole(), ends.integer(), false);
}

void Belongings::onRuneCreate(const Value& message) {
    const auto* const row = RuneRow::get(message["r_id"].whole());
    if (!row || !message["result"].boolean()) return;
    // The answer brings no end, so it is counted from the server's time now: a row with a time of
    // 3600 ends 3600 seconds later.
    add(row->id, app().server_time + row->time, true);
    // This one also counts as used at once, besides running for its time.
    if (row->id == hour_drink) used(hour_drink);
}
