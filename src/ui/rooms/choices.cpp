#include "ui/rooms/choices.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "app/advisor/complaints.h"
#include "app/advisor/talk.h"
#include "app/config/dialog_id.h"
#include "app/life/on_show.h"
#include "app/progress/best_applicant.h"
#include "app/progress/better_rooms.h"
#include "app/rooms/room_mgr.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/utils.h"
#include "ui/rooms/room_ways.h"
#include "ui/windows/figures.h"

namespace {

constexpr const char *experience = "img/exp_3832.png", *coins = "kit/icon_coin.png",
                     *patients = "kit/icon_patient.png";

std::string signOf(int room_type) {
    return "cdbar/cdicon_" + std::to_string(room_type) + ".png";
}

std::string plus(double amount) {
    return "+" + formatNumber(std::llround(amount));
}

Choice upgradeFor(const Upgrade& upgrade, std::string best_at, const char* unit, std::string gain) {
    return {signOf(upgrade.kind), std::move(best_at), unit, std::move(gain), upgrade.cost, upgrade.room_id};
}

// Says how much the first of them teaches.
double addUpgrades(std::vector<Choice>& all) {
    constexpr int for_experience = 699954;
    std::vector<Upgrade> left = upgrades();
    std::erase_if(left, [](const Upgrade& one) { return !one.can_begin; });
    // They stand in the order of what they teach for their price.
    const double teaches = left.empty() ? 0 : left.front().more.experience;
    if (teaches > 0) {
        all.push_back(
            upgradeFor(left.front(), std::string(getlang(for_experience)), experience, plus(teaches)));
        left.erase(left.begin());
    }
    const auto earns = std::ranges::min_element(left, {}, &Upgrade::earnedBackIn);
    if (earns != left.end() && earns->earnedBackIn() < soon_earned_back)
        all.push_back(upgradeFor(*earns, earnedBackText(earns->earnedBackIn()), coins, anHour(earns->coins)));
    return teaches;
}

void addRoom(std::vector<Choice>& all) {
    constexpr int longest_line = 699956;
    const auto* const hospital = OnShow::getInstance().own();
    if (!hospital) return;
    for (const TalkEvent& one : obstaclesIn(*hospital, whatIsOnTheWay())) {
        if (one.type != talk::long_line) continue;
        const int type = one.subject.value_or(0);
        const auto price = roomPrice(type, RoomMgr::getInstance().getRoomCountByType(type));
        if (!price || price->gems) continue;
        all.push_back({.sign = signOf(type),
                       .best_at = std::string(getlang(longest_line)),
                       .unit = patients,
                       .gain = std::to_string(one.many),
                       .cost = price->money,
                       .leads_to = [type] { leadToRoom(type); }});
    }
}

// Somebody new, who brings more than an upgrade would.
void addApplicant(std::vector<Choice>& all, double upgrade_teaches) {
    constexpr int doctor = 600450, nurse = 600451;
    const auto best = bestApplicant();
    if (!best || best->more.experience <= upgrade_teaches) return;
    const bool is_doctor = best->job == 1;
    all.push_back({.sign = is_doctor ? "kit/icon_doctor.png" : "kit/icon_nurse.png",
                   .best_at = std::string(getlang(is_doctor ? doctor : nurse)),
                   .unit = experience,
                   .gain = plus(best->more.experience),
                   .cost = best->cost,
                   .leads_to = [job = best->job] { openWindow(DialogId::recruit, job); }});
}

}  // namespace

std::vector<Choice> choices() {
    std::vector<Choice> all;
    const double upgrade_teaches = addUpgrades(all);
    addRoom(all);
    addApplicant(all, upgrade_teaches);
    return all;
}
