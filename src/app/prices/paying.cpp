/*
 * Decides whether a purchase may go on, and tells or asks the player when it may not. afford()
 * first keeps back the coins that the tutorial still needs; affordFirst() then works out which
 * missing coins gems would replace, and asks before it calls `buy`. Nothing is taken from the
 * purse here; only the price agreed to is noted.
 */
#include "app/prices/paying.h"

#include <string>
#include <utility>

#include "app/hospital_info.h"
#include "app/views/message_box_request.h"
#include "app/views/second_tap.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/workplaces.h"
#include "engine/engine.h"
#include "net/interfaces.h"
#include "net/interfaces/tutorial.h"

namespace {

// The button may have said something else.
void agreeUnlessSaid(const Price& price) {
    if (!hasAgreed()) agreeTo(price);
}

// What is missing for a cure, in words.
std::string namesOfMissing(interfaces::Tutorial& guide) {
    constexpr int staff = 600261;
    std::string names;
    const auto add = [&names](int name) {
        names += (names.empty() ? "" : " + ") + std::string(getlang(name));
    };
    // Each room named takes its price off the sum, and staff is named only if something is left.
    // With 500 needed and rooms for 200 and 250, 50 remain, so staff is added.
    long long coins = guide.coinsNeeded();
    for (const int type : first_rooms) {
        if (!guide.asksToBuild(type)) continue;
        add(RoomTypeRow::get(type)->name);
        coins -= RoomTypeRow::get(type)->need_money;
    }
    if (coins > 0) add(staff);
    return names;
}

}  // namespace

bool hasGems(std::int64_t gems) {
    const std::int64_t missing = gems - HospitalInfo::getInstance().getGems();
    if (missing <= 0) {
        agreeUnlessSaid({.gems = gems});
        return true;
    }
    engine::engine().refused();
    askPlayer(MessageBoxRequest::gemShortage(missing));
    return false;
}

bool leavesEnough(std::int64_t coins) {
    auto* const guide = Services::get<interfaces::Tutorial>();
    const std::int64_t needed = guide ? guide->coinsNeeded() : 0;
    // With 1000 coins and 300 needed, 700 may be spent but not 701. What costs no coins passes
    // even if the purse is already too low.
    return coins <= 0 || !needed || HospitalInfo::getInstance().getCoins() - coins >= needed;
}

bool canSpare(std::int64_t coins) {
    constexpr int first_rooms_first = 690400;
    if (leavesEnough(coins)) return true;
    engine::engine().refused();
    // The service can be used without a test: leavesEnough() is false only when there is a guide
    // that needs coins.
    toast(fillText(first_rooms_first, namesOfMissing(*Services::get<interfaces::Tutorial>())));
    return false;
}

bool isMeant(std::int64_t coins) {
    // In the first evening everything costs that much.
    constexpr int from_level = 10;
    struct LargePurchase : SessionModule<LargePurchase> {
        SecondTap tap;
    };
    const auto& purse = HospitalInfo::getInstance();
    // Of 100 coins, 50 is not large and 51 is. 101 isn't either, as affordFirst() asks about
    // missing coins anyway.
    const bool is_large = 2 * coins > purse.getCoins() && coins <= purse.getCoins();
    // The tap is asked last, so small purchases and low levels don't touch its state.
    return !is_large || purse.getLevel() < from_level || LargePurchase::getInstance().tap.on();
}

void afford(const Price& price, std::function<void(bool in_gems)> buy) {
    if (canSpare(price.money)) affordFirst(price, std::move(buy));
}

void affordFirst(const Price& price, std::function<void(bool in_gems)> buy) {
    const Price paid = paidWith(HospitalInfo::getInstance().getCoins(), price);
    // Equal means that no coins are missing. The whole price is noted before hasGems() runs, which
    // would otherwise note the gems alone.
    if (paid == price) agreeUnlessSaid(price);
    // Whoever buys for coins, and hasn't the gems for the missing ones either, lacks coins.
    if (!price.gems && HospitalInfo::getInstance().getGems() < paid.gems) {
        engine::engine().refused();
        return askPlayer(MessageBoxRequest::coinShortage(price.money - paid.money));
    }
    if (!hasGems(paid.gems)) return;
    if (paid == price) return buy(false);
    auto question = MessageBoxRequest::moneyShortage(price.money - paid.money, static_cast<int>(paid.gems),
                                                     [buy = std::move(buy), price] {
                                                         // The gems stood on the button.
                                                         agreeTo({price.money, agreedPrice().gems});
                                                         buy(true);
                                                     });
    // Patients go on paying meanwhile.
    question.keepUp = [price](MessageBoxRequest& now) {
        // Worked out from the coins held now: when none are missing any more the box goes on,
        // otherwise both its numbers are renewed.
        const Price needed = paidWith(HospitalInfo::getInstance().getCoins(), price);
        if (needed == price) return now.goOn();
        now.needGems = static_cast<int>(needed.gems);
        now.needMoney = price.money - needed.money;
    };
    askPlayer(std::move(question));
}
