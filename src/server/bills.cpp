// What a hospital costs to run: a share of what it has earned since the last bill, once a day. Whoever can't
// pay it is broke, and asks for help, pays with gems or begins again without money.
#include "server/bills.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <string>
#include <utility>

#include "data/bills.h"
#include "data/devices.h"
#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/devices.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/lands.h"
#include "server/litter.h"
#include "server/rooms.h"
#include "server/staff.h"
#include "server/waiting_earnings.h"
#include "server/why.h"

namespace server {
namespace {

constexpr int from_level = 5;
// Nobody goes broke in the first evenings: up to then the bill leaves half of the coins. It doesn't see those
// in work that goes on. Who cancels that after midnight has them back, all of them, as the game promises, and
// has saved no more than whoever builds. Later on, the bill waits for them.
constexpr int grown_up_from_level = 20;

// What the bill lists, and how much each counts beside the others.
struct Part {
    const char* name;
    std::int64_t weight;
};
std::array<Part, 6> partsOf(const Player& player) {
    std::int64_t plants = 0, heaters = 0;
    for (const Device& device : devicesOf(player)) {
        const auto* const row = DeviceRow::get(device.type);
        if (device.stored || !row) continue;
        plants += row->kind() == DeviceKind::plant;
        heaters += row->kind() == DeviceKind::heater;
    }
    return {{{"build_money", 5 * static_cast<std::int64_t>(roomsOf(player).size())},
             {"member_money", 3 * staffSize(player)},
             {"zw_money", plants},
             {"kt_money", heaters},
             {"zone_money", 5 * landsOpened(player)},
             {"rubb_money", litterOf(player)}}};
}

std::string itemized(const Player& player, std::int64_t total) {
    const auto parts = partsOf(player);
    const auto weights =
        std::accumulate(parts.begin(), parts.end(), std::int64_t{0},
                        [](std::int64_t sum, const Part& part) { return sum + part.weight; });
    Value bill = {{"all_money", total}};
    std::int64_t left = total;
    for (const auto& [name, weight] : parts) {
        bill.set(name, total * weight / weights);
        left -= total * weight / weights;
    }
    // What doesn't divide goes with the lands: there is always one.
    bill.set("zone_money", bill["zone_money"].integer() + left);
    return serialize(bill);
}

struct Account {
    std::int64_t day = 0;
    std::int64_t fees = 0;  // ever earned when the last bill came
    std::int64_t debt = 0;  // never less, whatever somebody has written into the books
    std::string bill, bill_before;
    std::int64_t billed = 0;  // the day of `bill`: some cost nothing
};
std::optional<Account> accountOf(const Player& player) {
    return player.database.first<Account>(
        "SELECT day, fees, max(debt, 0), bill, bill_before, billed FROM bill WHERE player = ?", player.id);
}
void keep(const Player& player, const Account& account) {
    player.database.run("INSERT OR REPLACE INTO bill VALUES (?, ?, ?, ?, ?, ?, ?)", player.id, account.day,
                        account.fees, account.debt, account.bill, account.bill_before, account.billed);
}

void tellIfSolvent(const Player& player, bool solvent, const char* outcome = nullptr) {
    Value news = {{"salary_state", solvent}, {"event", 0}};
    if (outcome) news.set("action", outcome);
    player.send("home_main_info", {{"rt", std::move(news)}});
}

// Coins that have come in since then settle it; without them there are the same ways out.
bool settleDebt(const Player& player, Account& account) {
    if (!charge(player, {{Count::money, -account.debt}}, Reason::daily_bill)) return false;
    account.debt = 0;
    keep(player, account);
    player.send("everyday_repair_cost_resp", {{"state", "1"}});
    return true;
}

// What the hospital has earned by itself until the player came back today.
std::optional<std::int64_t> earnedUntilToday(const Player& player) {
    const auto waiting = waitingFor(player);
    return waiting && waiting->day == player.today() ? std::optional(waiting->earnings().money)
                                                     : std::nullopt;
}

// What a bill would take by now, with what hasn't been settled, from somebody who was away and finds so many
// coins.
std::int64_t owed(const Player& player, const Account& account, std::optional<std::int64_t> found) {
    if (held(player, Count::level) < from_level) return 0;
    auto total = (times(player, Deed::fee_earned) - account.fees) * percent_of_fees / 100;
    // They have more than they had: the hospital has worked for both.
    if (found) total = std::min(total, *found / 2);
    total += account.debt;
    return held(player, Count::level) < grown_up_from_level ? std::min(total, held(player, Count::money) / 2)
                                                            : total;
}

void billFor(const Player& player) {
    const auto fees = times(player, Deed::fee_earned);
    const auto known = accountOf(player);
    // The first day is free.
    if (!known || held(player, Count::level) < from_level)
        return keep(player, {.day = player.today(), .fees = fees});
    Account account = *known;
    if (account.day == player.today()) {
        if (account.debt) tellIfSolvent(player, settleDebt(player, account));
        return;
    }
    // What hasn't been settled comes again.
    const bool was_broke = account.debt > 0;
    const auto total = owed(player, account, earnedUntilToday(player));
    account.debt = 0;
    account.day = player.today();
    account.fees = fees;
    if (total <= 0) return keep(player, account);
    // After some days away, or without a patient, yesterday has cost nothing.
    const bool cost_yesterday = account.billed == player.today() - 1;
    account.bill_before = cost_yesterday ? std::move(account.bill) : serialize(Value{{"all_money", 0}});
    account.billed = player.today();
    account.bill = itemized(player, total);
    const bool paid = charge(player, {{Count::money, -total}}, Reason::daily_bill);
    if (!paid) account.debt = total;
    keep(player, account);
    player.send("everyday_repair_cost_resp", {{"state", paid ? "1" : "-1"}});
    if (!paid || was_broke) tellIfSolvent(player, paid);
}

void hearMoney(const Player& player, Deed deed, std::int64_t, int) {
    if (deed != Deed::fee_earned && deed != Deed::money_earned) return;
    auto known = accountOf(player);
    // A game that never asks for the time gets its bill with the first patient of the day.
    if (deed == Deed::fee_earned && (!known || known->day != player.today())) return billFor(player);
    // A present may be enough for the debt.
    if (known && known->debt && settleDebt(player, *known)) tellIfSolvent(player, true);
}

void sendBills(Player& player, const Value&) {
    const Account account = accountOf(player).value_or(Account());
    Value bills = Value::table();
    if (!account.bill.empty()) bills.set("t", account.bill);
    if (!account.bill_before.empty()) bills.set("y", account.bill_before);
    player.send(
        "get_repair_cost_list_resp",
        {{"rs", std::move(bills)}, {"next", std::to_string(owed(player, account, coinsByTomorrow(player)))}});
}

bool helps(const Player& player, const std::string& way) {
    if (way == "party")
        return held(player, Count::supports_used) < most_supports &&
               exchange(player, {{Count::supports_used, 1}}, Reason::none);
    if (way == "salary") return exchange(player, {{Count::gems, -gems_for_salaries}}, Reason::wages_saved);
    if (way != "bust") return false;
    did(player, Deed::bankrupt);
    // All coins, wherever they are: nothing comes back for work that goes on, nor for what further rooms have
    // cost.
    player.database.run("UPDATE room SET paid_money = 0, cost = 0 WHERE player = ?", player.id);
    player.database.run("UPDATE research_running SET paid_money = 0 WHERE player = ?", player.id);
    const auto money = held(player, Count::money);
    return money == 0 || charge(player, {{Count::money, -money}}, Reason::daily_bill);
}

void settle(Player& player, const Value& request) {
    auto account = accountOf(player);
    const std::string way = request["action"].text();
    const bool is_broke = (account && account->debt) || refuse(player, Why::has_changed);
    if (!is_broke || !helps(player, way)) return;
    account->debt = 0;
    keep(player, *account);
    tellIfSolvent(player, true, way.c_str());
}

const Feature bills({
    .name = "bills",
    .tables = {"CREATE TABLE bill (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " day INTEGER NOT NULL, fees INTEGER NOT NULL, debt INTEGER NOT NULL, bill TEXT NOT NULL,"
               " bill_before TEXT NOT NULL)",
               "ALTER TABLE bill ADD COLUMN billed INTEGER NOT NULL DEFAULT 0;"
               "UPDATE bill SET billed = day"},
    .handlers = {{"get_repair_cost_list", sendBills}, {"hospital_broke_action", settle}},
    .hears = hearMoney,
    .minute = billFor,
});

}  // namespace

std::int64_t debtOf(const Player& player) {
    const auto account = accountOf(player);
    return account ? account->debt : 0;
}

}  // namespace server
