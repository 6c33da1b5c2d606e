/*
 * Asks the server for the bills of today and yesterday, keeps them, and decides whether the player
 * hears of a payment, sees the bill's window or is led to the ways out of debt. The answers come
 * later as messages, so open() only leaves a flag and asks, and onRepairCostList() does the rest.
 * A debt goes from showDebt() by the signal broke to whoever has the day's presents, and comes
 * back through presentsAreOffered(), which then has its window opened.
 */
#include "app/progress/daily_bill.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/server_link.h"
#include "app/views/answers_cover.h"
#include "app/views/attention.h"
#include "app/views/send_once.h"
#include "app/views/windows.h"
#include "data/bills.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "framework/log.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

std::optional<DailyBill::Costs> costsIn(const Value& text) {
    constexpr std::array<std::string_view, DailyBill::parts> names = {
        "build_money", "member_money", "zw_money", "kt_money", "zone_money", "rubb_money", "all_money"};
    const Value bill = unserialize(text);
    // An answer without this day's table gives nothing, so onRepairCostList() keeps the bill it
    // had.
    if (!bill.isTable()) return {};
    DailyBill::Costs costs{};
    std::ranges::transform(names, costs.begin(), [&](auto name) { return bill[name].integer(); });
    return costs;
}

// Which bill the player has seen is remembered on the device: whoever leaves before finds it again.
std::string key() {
    return app().player_id + "_bill_read";
}
std::string nameOf(const DailyBill::Costs& costs) {
    std::string name;
    // Costs of 10, 20, 0, 0, 0, 0 and 30 become 10-20-0-0-0-0-30-; the dashes keep 1 and 23 apart
    // from 12 and 3.
    for (const std::int64_t cost : costs) name += std::to_string(cost) + "-";
    return name;
}

void act(const char* way, int gems = 0) {
    sendOnce("hospital_broke_action", {{"action", way}, {"num", std::to_string(gems)}});
}

}  // namespace

void DailyBill::begin() {
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"everyday_repair_cost_resp", &DailyBill::onEverydayRepairCost},
                {"get_repair_cost_list_resp", &DailyBill::onRepairCostList}}));
    listening_.push_back(HospitalInfo::getInstance().listen(HospitalKey::salary_state,
                                                            [this](std::int64_t, int) { showDebt(); }));
    // The first charge of the day comes while the hospital loads.
    if (!HospitalInfo::getInstance().canPaySalaries()) showDebt();
    ask();
}

// What the calendar has for the player comes first: it may be enough.
void DailyBill::showDebt() {
    if (HospitalInfo::getInstance().canPaySalaries()) {
        waits_for_presents_ = false;
        return closeWindow(DialogId::out_of_money);
    }
    // Only the first call of a debt goes on: begin() and the salary state can both lead here, and
    // broke must not be sent again while the presents are awaited.
    if (std::exchange(waits_for_presents_, true)) return;
    ask();
    broke();
}

void DailyBill::presentsAreOffered() {
    if (!std::exchange(waits_for_presents_, false)) return;
    // The debt is looked at again when its turn comes, as the presents may have paid it by then.
    Attention::getInstance().tell(News::debt, [] {
        if (!HospitalInfo::getInstance().canPaySalaries()) openWindow(DialogId::out_of_money);
        return nullptr;
    });
}

void DailyBill::onEverydayRepairCost(const Value& notice) {
    constexpr std::string_view was_paid = "1";
    if (notice["state"].bytes() != was_paid)
        return logInfo("no bill was paid today: " + notice["state"].text());
    // Whoever has read it as a debt hears what it took in the end.
    engine::store().setText(key(), "");
    // From here on justPaid() can tell the sum, once today's bill is known too.
    just_paid_ = true;
    paid();
    // Somebody may be looking at the last one.
    ask();
}

void DailyBill::ask() const {
    ServerLink::getInstance().send("get_repair_cost_list");
}

std::int64_t DailyBill::justPaid() const {
    return just_paid_ && today_ && HospitalInfo::getInstance().canPaySalaries() ? today_->back() : 0;
}

std::int64_t DailyBill::unpaid() const {
    return today_ && !HospitalInfo::getInstance().canPaySalaries() ? today_->back() : 0;
}

void DailyBill::open() {
    wanted_ = true;
    ask();
    // Else it would close what the player has opened meanwhile.
    coverUntilAnswered();
}

void DailyBill::onRepairCostList(const Value& answer) {
    const Value bills = unserialize(answer["rs"]);
    if (const auto costs = costsIn(bills["t"])) today_ = costs;
    if (const auto costs = costsIn(bills["y"])) yesterday_ = costs;
    next_ = answer["next"].integer();
    changed();
    // The wish ends with this answer even if there is no bill, so a later answer can't open the
    // window unasked.
    const bool wanted = std::exchange(wanted_, false);
    if (!today_) return;
    if (wanted) openWindow(DialogId::bill);
    // Whoever gets the window or is in debt counts as having read these figures; otherwise paid is
    // sent with each answer until the stored name matches.
    if (wanted || !HospitalInfo::getInstance().canPaySalaries()) {
        engine::store().setText(key(), nameOf(*today_));
        engine::store().flush();
    } else if (engine::store().text(key()) != nameOf(*today_)) {
        paid();
    }
}

int DailyBill::supportsLeft() {
    return std::max(0, most_supports - HospitalInfo::getInstance().getSupportNum());
}

void DailyBill::askForHelp() const {
    act("party");
}

void DailyBill::payInGems() const {
    act("salary", gems_for_salaries);
}

void DailyBill::startOver() const {
    act("bust");
}
