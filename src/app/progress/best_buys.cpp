#include "app/progress/best_buys.h"

#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <utility>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/progress/missed_research.h"
#include "app/rooms/room_mgr.h"
#include "app/staff/staff_roster.h"
#include "data/applicants.h"
#include "data/care_rules.h"
#include "data/patients.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "hospital/experience.h"

namespace {

struct PlacesLeft {
    static constexpr Reset reset = Reset::session;
    double looked_at = 0;
    std::map<int, bool> known = {};  // by the type of room
};

// Without which most of those who come can't be cured, though all else is there; or 0.
int missingRoom(const hospital::Hospital& hospital) {
    std::set<int> rooms = {0};
    for (const hospital::Room& room : hospital.rooms) rooms.insert(room.type);
    std::map<int, double> wanted;
    for (const auto& [disease, part] : hospital::diseasesThatCome(hospital.conditions.level)) {
        std::set<int> missing;
        for (int step = 1; step <= treatment_step; ++step) {
            const int type = getTargetRoom(disease, step);
            if (!rooms.contains(type)) missing.insert(type);
        }
        const int last = getTargetRoom(disease, treatment_step);
        if (missing.size() == 1 && !isDiseaseLocked(last, disease, hospital.conditions.researchOf(last)))
            wanted[*missing.begin()] += part;
    }
    const auto most = std::ranges::max_element(wanted, {}, [](const auto& one) { return one.second; });
    return most == wanted.end() ? 0 : most->first;
}

// What is missing, or where the longest line stands.
std::optional<BestBuy> bestRoom() {
    constexpr double some = 1.5;
    const auto* const hospital = OnShow::getInstance().own();
    if (!hospital) return std::nullopt;
    const auto [longest, waiting] = HoursAhead::getInstance().now().longestLine();
    std::optional<BestBuy> best;
    for (const int type : {missingRoom(*hospital), waiting < some ? 0 : longest}) {
        const auto room = type ? anotherRoom(type) : std::nullopt;
        if (room && room->more.isWorthIt() &&
            (!best || room->more.byCoin(room->cost) > best->more.byCoin(best->cost)))
            best = room;
    }
    return best;
}

std::optional<BestBuy> bestResearch() {
    const auto missed = missedResearch();
    if (!missed) return std::nullopt;
    return BestBuy{.what = BestBuy::What::research,
                   .subject = missed->reached->room_type,
                   .cost = missed->reached->upgrade_money,
                   .more = moreWith({.research = missed->next->id})};
}

}  // namespace

std::optional<Applicant> bestApplicant(long long money, int job) {
    auto& staff = StaffRoster::getInstance();
    const auto* const limits = PatientFlowRow::of(HospitalInfo::getInstance().getLevel());
    if (!limits || static_cast<int>(staff.getMembers().size()) >= limits->max_staff) return std::nullopt;
    std::optional<Applicant> best;
    for (const int one_job : {1, 2}) {
        if (job && job != one_job) continue;
        // What somebody brings goes by the stars.
        std::map<int, std::pair<long long, int>> cheapest;
        for (const EmployeeRow* const one : staff.getRecruitListByType(one_job)) {
            const int stars = staff.starOfRecruit(*one);
            const Price price = applicantPrice(*one, stars);
            if (price.gems || price.money > money || std::ranges::count(staff.getRecruited(), one->id))
                continue;
            auto& least = cheapest.try_emplace(stars, price.money, one->id).first->second;
            least = std::min(least, {price.money, one->id});
        }
        for (const auto& [star, who] : cheapest) {
            const auto [cost, id] = who;
            const auto place = bestPlaceFor(one_job, star);
            if (place && place->more.isWorthIt() &&
                (!best || place->more.byCoin(cost) > best->more.byCoin(best->cost)))
                best = Applicant{id, one_job, cost, place->more};
        }
    }
    return best;
}

bool isPlaceLeftFor(int room_type) {
    constexpr double a_few_seconds = 3;
    auto& places = app().record<PlacesLeft>();
    const double now = engine::clock().now();
    if (now > places.looked_at + a_few_seconds) places = {now};
    const auto [place, is_new] = places.known.try_emplace(room_type);
    if (is_new) place->second = RoomMgr::getInstance().hasPlaceFor(room_type);
    return place->second;
}

std::optional<BestBuy> anotherRoom(int type) {
    const auto* const row = RoomTypeRow::get(type);
    const auto price = roomPrice(type, RoomMgr::getInstance().getRoomCountByType(type));
    const bool is_being_built =
        std::ranges::any_of(RoomMgr::getInstance().underConstruction(),
                            [type](const auto& one) { return one.second->getRoomType() == type; });
    if (!row || row->unlock_lv > HospitalInfo::getInstance().getLevel() || !price || price->gems ||
        is_being_built || !isPlaceLeftFor(type))
        return std::nullopt;
    return BestBuy{.what = BestBuy::What::room,
                   .subject = type,
                   .cost = price->money,
                   .more = moreWith({.another_room = type})};
}

std::vector<BestBuy> bestBuys(long long money) {
    std::vector<BestBuy> all;
    if (const auto upgrade = bestUpgrade(money))
        all.push_back({.what = BestBuy::What::upgrade,
                       .subject = upgrade->kind,
                       .cost = upgrade->cost,
                       .more = upgrade->more,
                       .room_id = upgrade->room_id,
                       .level = upgrade->level});
    if (const auto hire = bestApplicant(money))
        all.push_back(
            {.what = BestBuy::What::hire, .subject = hire->job, .cost = hire->cost, .more = hire->more});
    for (const auto& one : {bestRoom(), bestResearch()}) {
        if (one && one->more.isWorthIt() && one->cost <= money) all.push_back(*one);
    }
    std::ranges::stable_sort(all, std::greater(),
                             [](const BestBuy& one) { return one.more.byCoin(one.cost); });
    return all;
}
