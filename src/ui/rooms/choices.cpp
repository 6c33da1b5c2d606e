#include "ui/rooms/choices.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string_view>

#include "app/advisor/complaints.h"
#include "app/advisor/talk.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/progress/better_rooms.h"
#include "app/rooms/room_mgr.h"
#include "app/staff/staff_roster.h"
#include "app/views/windows.h"
#include "data/applicants.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/prices.h"
#include "data/utils.h"
#include "ui/rooms/room_ways.h"
#include "ui/windows/figures.h"

namespace {

constexpr const char *experience = "img/exp_3832.png", *coins = "kit/icon_coin.png",
                     *patients = "kit/icon_patient.png", *cures = "kit/icon_heart.png";

std::string signOf(int room_type) {
    return "cdbar/cdicon_" + std::to_string(room_type) + ".png";
}

std::string plus(double amount) {
    return "+" + formatNumber(std::llround(amount));
}

Choice upgradeFor(const Upgrade& upgrade, std::string best_at, const char* unit, std::string gain) {
    return {signOf(upgrade.kind), std::move(best_at), unit, std::move(gain), upgrade.cost, upgrade.room_id};
}

void addUpgrades(std::vector<Choice>& all) {
    constexpr int for_experience = 699954, cures_more = 699957;
    constexpr double much = 0.5;
    std::vector<Upgrade> left = upgrades();
    std::erase_if(left, [](const Upgrade& one) { return !one.can_begin; });
    // They stand in the order of what they teach for their price.
    if (!left.empty() && left.front().more) {
        all.push_back(upgradeFor(left.front(), std::string(getlang(for_experience)), experience,
                                 plus(left.front().more.experience)));
        left.erase(left.begin());
    }
    const auto earns = std::ranges::min_element(left, {}, &Upgrade::earnedBackIn);
    if (earns != left.end() && earns->earnedBackIn() < soon_earned_back) {
        all.push_back(upgradeFor(*earns, earnedBackText(earns->earnedBackIn()), coins, anHour(earns->coins)));
        left.erase(earns);
    }
    const auto for_its_price = [](const Upgrade& one) { return curedMore(one.room_id) / one.cost; };
    const auto heals = std::ranges::max_element(left, {}, for_its_price);
    if (heals != left.end() && curedMore(heals->room_id) >= much)
        all.push_back(upgradeFor(*heals, std::string(getlang(cures_more)), cures,
                                 changeText(curedMore(heals->room_id))));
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

void addApplicant(std::vector<Choice>& all) {
    constexpr int doctor = 600450, nurse = 600451;
    const auto& staff = StaffRoster::getInstance();
    const auto* const limits = PatientFlowRow::of(HospitalInfo::getInstance().getLevel());
    if (!limits || static_cast<int>(StaffRoster::getInstance().getMembers().size()) >= limits->max_staff)
        return;
    std::optional<Choice> best;
    double most = 0;
    for (const int job : {1, 2}) {
        for (const EmployeeRow* const one : staff.getRecruitListByType(job)) {
            const Price price = applicantPrice(*one, staff.starOfRecruit(*one));
            if (price.gems || std::ranges::count(staff.getRecruited(), one->id)) continue;
            const auto place = bestPlaceFor(job, staff.starOfRecruit(*one));
            const double worth =
                place ? place->more.experience / static_cast<double>(std::max(1LL, price.money)) : 0;
            if (worth <= most) continue;
            most = worth;
            best = Choice{.sign = job == 1 ? "kit/icon_doctor.png" : "kit/icon_nurse.png",
                          .best_at = std::string(getlang(job == 1 ? doctor : nurse)),
                          .unit = experience,
                          .gain = plus(place->more.experience),
                          .cost = price.money,
                          .leads_to = [job] { openWindow(DialogId::recruit, job); }};
        }
    }
    if (best) all.push_back(*best);
}

}  // namespace

std::vector<Choice> choices() {
    std::vector<Choice> all;
    addUpgrades(all);
    addRoom(all);
    addApplicant(all);
    return all;
}
