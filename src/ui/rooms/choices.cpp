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
#include "app/progress/missed_research.h"
#include "app/rooms/room_mgr.h"
#include "app/staff/staff_roster.h"
#include "app/views/goods.h"
#include "app/views/staff_views.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "ui/rooms/room_facts.h"
#include "ui/rooms/room_ways.h"
#include "ui/windows/figures.h"

namespace {

constexpr const char *experience = "img/exp_3832.png", *patients = "kit/icon_patient.png",
                     *something_new = "kit/plus.png";

std::string signOf(int room_type) {
    return "cdbar/cdicon_" + std::to_string(room_type) + ".png";
}

std::string plus(double amount) {
    return "+" + shortNumber(std::llround(amount));
}

std::string nameOf(int room_type) {
    const auto* const type = RoomTypeRow::get(room_type);
    return type ? std::string(getlang(type->name)) : "";
}

Choice upgradeFor(const Upgrade& upgrade, std::string best_at, const char* unit, std::string gain) {
    return {.sign = signOf(upgrade.kind),
            .badge = badgeOf(upgrade.level),
            .name = nameOf(upgrade.kind),
            .best_at = std::move(best_at),
            .unit = unit,
            .gain = std::move(gain),
            .cost = upgrade.cost,
            .room_id = upgrade.room_id};
}

Choice hire(const Applicant& one) {
    constexpr int doctor = 600450, nurse = 600451;
    const bool is_doctor = one.job == 1;
    return {.sign = is_doctor ? "kit/icon_doctor.png" : "kit/icon_nurse.png",
            .badge = something_new,
            .name = std::string(getlang(is_doctor ? doctor : nurse)),
            .unit = experience,
            .gain = plus(one.more.experience),
            .cost = one.cost,
            .leads_to = [job = one.job] { openWindow(DialogId::recruit, job); }};
}

// They cost nothing any more.
void addBooks(std::vector<Choice>& all) {
    constexpr int free = 603105;
    const auto reader = bestReader();
    const RosterMember* const member = reader ? StaffRoster::getInstance().find(reader->member_id) : nullptr;
    if (!member) return;
    all.push_back(
        {.sign = "kit/icon_book.png",
         .name = member->name(),
         .best_at = std::string(getlang(free)),
         .unit = experience,
         .gain = plus(reader->more.experience),
         .leads_to = [id = reader->member_id] { openWindow(DialogId::staff, id, PointAt::books); }});
}

// The best upgrade and the best applicant, first whichever teaches more for its price.
std::vector<Choice> teachers(std::vector<Upgrade>& left) {
    constexpr int for_experience = 699954;
    std::vector<Choice> all;
    double by_coin = 0;
    // They stand in the order of what they teach for their price.
    const auto upgrade = std::ranges::find_if(left, [](const Upgrade& one) { return one.more.isWorthIt(); });
    if (upgrade != left.end()) {
        by_coin = upgrade->more.byCoin(upgrade->cost);
        all.push_back(upgradeFor(*upgrade, "", experience, plus(upgrade->more.experience)));
        left.erase(upgrade);
    }
    if (const auto best = bestApplicant())
        all.insert(best->more.byCoin(best->cost) > by_coin ? all.begin() : all.end(), hire(*best));
    if (!all.empty()) all.front().best_at = std::string(getlang(for_experience));
    return all;
}

void addEarner(std::vector<Choice>& all, const std::vector<Upgrade>& upgrades) {
    if (const Upgrade* const earns = bestEarner(upgrades))
        all.push_back(upgradeFor(*earns, earnedBackText(earns->earnedBackIn()), "", ""));
}

void addResearch(std::vector<Choice>& all) {
    constexpr int research = 520422;
    const auto missed = missedResearch();
    if (!missed) return;
    const int room_type = missed->reached->room_type;
    all.push_back({.sign = signOf(room_type),
                   .name = nameOf(room_type),
                   .best_at = std::string(getlang(research)),
                   .unit = patients,
                   .gain = changeText(missed->percent),
                   .cost = missed->reached->upgrade_money,
                   .leads_to = [] { openWindow(DialogId::research); }});
}

// What patients wait for: a room that isn't there yet, or another one where the longest line stands.
void addRooms(std::vector<Choice>& all) {
    constexpr int longest_line = 699956;
    const auto* const hospital = OnShow::getInstance().own();
    if (!hospital) return;
    for (const TalkEvent& one : obstaclesIn(*hospital, whatIsOnTheWay())) {
        const int type = one.subject.value_or(0);
        const auto* const room = RoomTypeRow::get(type);
        if (!room || (one.type != talk::long_line && one.type != talk::no_room)) continue;
        const auto price = roomPrice(type, RoomMgr::getInstance().getRoomCountByType(type));
        if (!price || price->gems) continue;
        all.push_back({.sign = signOf(type),
                       .badge = something_new,
                       .name = nameOf(type),
                       .best_at = one.type == talk::no_room ? "" : std::string(getlang(longest_line)),
                       .unit = patients,
                       .gain = std::to_string(one.many),
                       .cost = price->money,
                       .leads_to = [type] { leadToRoom(type, true); }});
    }
}

}  // namespace

std::vector<Choice> choices() {
    std::vector<Upgrade> left = upgrades();
    std::erase_if(left, [](const Upgrade& one) { return !one.can_begin; });
    std::vector<Choice> teach = teachers(left), all;
    addBooks(all);
    if (!teach.empty()) all.push_back(teach.front());
    addEarner(all, left);
    addResearch(all);
    addRooms(all);
    if (teach.size() > 1) all.push_back(teach.back());
    constexpr std::size_t most = 4;
    if (all.size() > most) all.resize(most);
    return all;
}
