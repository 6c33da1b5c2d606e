// What of the player's things works for a while.
#include <algorithm>
#include <cmath>
#include <iterator>
#include <string>

#include "app/app.h"
#include "app/events/bonus_days.h"
#include "app/prices/paying.h"
#include "app/server_link.h"
#include "app/things/tool_mgr.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/items.h"
#include "data/perks.h"
#include "data/possessions.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/serialize.h"

int ToolRecord::left() const {
    return static_cast<int>(std::max<std::int64_t>(0, ends - app().server_time));
}

std::vector<ToolRecord> ToolMgr::running() const {
    std::vector<ToolRecord> now;
    std::ranges::copy_if(boosters_, std::back_inserter(now), [](const auto& one) { return one.left() > 0; });
    return now;
}

const ToolRecord* ToolMgr::getTool(int rune) const {
    const auto found = std::ranges::find(boosters_, rune, &ToolRecord::id);
    return found != boosters_.end() && found->left() > 0 ? &*found : nullptr;
}

bool ToolMgr::isToolExist(int rune) const {
    return getTool(rune) || getTool(twinOf(rune));
}

double ToolMgr::getBuffer(int rune) const {
    const auto* const row = getTool(rune) ? RuneRow::get(rune) : nullptr;
    const bool gives_points = isMoodRune(rune);
    if (!row) return gives_points ? 0 : 1;
    const double value = gives_points ? row->num : row->num / 100.0;
    // More than double is a slip of the tables.
    return value > 2 ? 1 : value;
}

std::map<int, int> ToolMgr::effects() const {
    std::map<int, int> now;
    for (const ToolRecord& one : running())
        now[one.id] = static_cast<int>(std::lround(getBuffer(one.id) * (isMoodRune(one.id) ? 1 : 100)));
    return now;
}

Price ToolMgr::priceOf(int rune) {
    return priceIn(gem_item, RuneRow::get(rune)->need_gem,
                   BonusDays::getInstance().getBuffer(perk::booster_price));
}

bool ToolMgr::canPay(int rune) const {
    return getPackNumByType(rune) > 0 || hasGems(priceOf(rune).gems);
}

bool ToolMgr::addConsumeItem(int rune) {
    if (!RuneRow::get(rune) || !canPay(rune)) return false;
    sendOnce("get_item_consume", {{"item_id", std::to_string(rune)}, {"item_num", "1"}});
    return true;
}

void ToolMgr::onItemConsume(const Value& message) {
    if (message["result"].text() == "1") used(message["item_id"].whole());
}

bool ToolMgr::buyTool(int rune) {
    constexpr int runs_already = 600271;
    if (!RuneRow::get(rune)) return false;
    if (isToolExist(rune)) {
        toast(runs_already);
        return false;
    }
    if (!canPay(rune)) return false;
    sendOnce("rune_create", {{"r_id", std::to_string(rune)}});
    return true;
}

void ToolMgr::askForBoosters() const {
    ServerLink::getInstance().send("get_rune_list");
}

void ToolMgr::removeAllTool() {
    boosters_.clear();
    changed();
}

void ToolMgr::add(int rune, std::int64_t ends, bool is_new) {
    const auto* const row = RuneRow::get(rune);
    if (!row || isToolExist(rune)) return;
    std::erase_if(boosters_, [](const ToolRecord& one) { return one.left() == 0; });
    boosters_.push_back({rune, row->time, ends});
    const ToolRecord record = boosters_.back();
    started(record, is_new);
}

void ToolMgr::onRuneList(const Value& message) {
    for (const auto& [rune, ends] : unserialize(message["rs"])) add(rune.whole(), ends.integer(), false);
}

void ToolMgr::onRuneCreate(const Value& message) {
    const auto* const row = RuneRow::get(message["r_id"].whole());
    if (!row || !message["result"].boolean()) return;
    add(row->id, app().server_time + row->time, true);
    // Once the player has seen it arrive.
    constexpr double arrives = 2;
    if (row->id == hour_drink) drinking_ = engine::scheduler().once(arrives, [this] { used(hour_drink); });
}
