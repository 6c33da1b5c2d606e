// How the measured player looks after the staff: enough of them, dressed, taught, and better ones once there
// is money.
#include <algorithm>
#include <map>
#include <string>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/facilities/safes.h"
#include "app/hospital_info.h"
#include "app/progress/better_rooms.h"
#include "app/rooms/builders.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/staff/gear_bag.h"
#include "app/staff/lessons.h"
#include "app/staff/staff_roster.h"
#include "app/things/belongings.h"
#include "data/applicants.h"
#include "data/items.h"
#include "data/prices.h"
#include "data/rooms.h"
#include "data/staff_rules.h"
#include "data/studies.h"
#include "engine/clock.h"
#include "evening/newcomer.h"
#include "ui/staff/recruit_view.h"

namespace {

constexpr int doctor = 1, nurse = 2, cleaner = 3;

StaffRoster& staff() {
    return StaffRoster::getInstance();
}

int numberOf(int kind) {
    return static_cast<int>(staff().getMemberListByType(kind).size());
}

// What a cleaner is good at is speed.
int worthOf(const EmployeeRow& kind) {
    return kind.tp == cleaner ? kind.speed_rate / 100
                              : kind.care_rate + starRow(staff().starOfRecruit(kind)).star_rate;
}

Price priceOf(const EmployeeRow& kind) {
    return applicantPrice(kind, staff().starOfRecruit(kind));
}

// The best of those who look for work that cost no more than this.
const EmployeeRow* bestCandidate(int kind, long long most) {
    const auto& taken = staff().getRecruited();
    const EmployeeRow* best = nullptr;
    for (const EmployeeRow* const candidate : staff().getRecruitListByType(kind)) {
        if (std::ranges::count(taken, candidate->id) || priceOf(*candidate).money > most) continue;
        if (!best || worthOf(*candidate) > worthOf(*best)) best = candidate;
    }
    return best;
}

// Whoever treats worst, and may be sent home: a course has been paid for.
const RosterMember* weakest(int kind) {
    const RosterMember* worst = nullptr;
    for (const RosterMember* const member : staff().getMemberListByType(kind)) {
        const bool is_learning = std::ranges::any_of(
            member->skill_data, [](const auto& skill) { return skill.second.course.has_value(); });
        if (member->kind->type1 || member->lock || is_learning) continue;
        if (!worst || member->getCureRate() < worst->getCureRate()) worst = member;
    }
    return worst;
}

// Every room on the way to a cure teaches, by the stars of whoever worked there last: whoever has the fewest.
const RosterMember* nextPupil() {
    const RosterMember* pupil = nullptr;
    for (const int kind : {nurse, doctor}) {
        for (const RosterMember* const member : staff().getMemberListByType(kind)) {
            if (!pupil || member->star < pupil->star) pupil = member;
        }
    }
    return pupil;
}

}  // namespace

// One for each room, and one more of a kind for every four, since they rest. More of them while somebody
// waits before a room in which nobody works. Then cleaners, and more of them while litter lies about and none
// has time for it.
bool Newcomer::hire() {
    constexpr double often = 0.2;
    constexpr int a_few = 3;
    std::map<int, int> wanted;
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) ++wanted[room->row().employs];
    const int level = HospitalInfo::getInstance().getLevel();
    for (const int kind : {doctor, nurse}) {
        if (wanted[kind] > a_few) wanted[kind] += (wanted[kind] + 3) / 4;
        if (deserted_[kind] > often) wanted[kind] = std::max(wanted[kind], numberOf(kind) + 1);
    }
    const bool is_dirty = litter_ >= 4 && idle_cleaners_ < 0.5;
    wanted[cleaner] = level < 3 ? 0 : std::max(1, numberOf(cleaner) + (is_dirty ? 1 : 0));
    for (const int kind : {nurse, doctor, cleaner}) {
        if (numberOf(kind) >= wanted[kind] || !employ(kind)) continue;
        // Whether that is enough shows in some minutes.
        deserted_[kind] = 0;
        if (kind == cleaner) litter_ = 0;
        return true;
    }
    return false;
}

// Whoever saves for something better takes somebody cheap.
bool Newcomer::employ(int kind) {
    const int part = wish_.empty() ? 2 : 8;
    const auto* best = bestCandidate(kind, HospitalInfo::getInstance().getCoins() / part);
    if (!best) best = bestCandidate(kind, 4000);
    if (!best || !canPay(priceOf(*best), "somebody of kind " + std::to_string(kind))) return false;
    ::hire(*best);
    return true;
}

// Somebody better takes the place of the weakest.
bool Newcomer::replace() {
    constexpr int much_better = 8, first_evening = 10;
    // In the first evening, the money is for what is built as soon as somebody is free.
    if (HospitalInfo::getInstance().getLevel() < first_evening && Builders::getInstance().getIdleNum() == 0)
        return false;
    for (const int kind : {nurse, doctor}) {
        const auto* const worst = weakest(kind);
        const auto* const best = bestCandidate(kind, HospitalInfo::getInstance().getCoins() / 2);
        if (!worst || !best || worthOf(*best) < worst->getCureRate() + much_better) continue;
        if (!canPay(priceOf(*best), "a better one of kind " + std::to_string(kind))) continue;
        ServerLink::getInstance().send("memberfire", {{"id", worst->id}});
        ::hire(*best);
        return true;
    }
    return false;
}

// Whom the game names takes the very place that it means.
bool Newcomer::replaceBy(int applicant) {
    const auto* const best = EmployeeRow::get(applicant);
    const auto place = best ? bestPlaceFor(best->tp, staff().starOfRecruit(*best)) : std::nullopt;
    const auto* const worse = place ? staff().find(place->instead_of) : nullptr;
    if (!worse || worse->kind->type1 || worse->lock) return false;
    ServerLink::getInstance().send("memberfire", {{"id", worse->id}});
    ::hire(*best);
    return true;
}

// What cured patients have left behind helps nobody in the bag.
bool Newcomer::dress() {
    for (const auto& [id, member] : staff().getMembers()) {
        for (int slot = 1; slot <= 3; ++slot) {
            if (GearBag::getInstance().find(member.equip[static_cast<std::size_t>(slot) - 1])) continue;
            const auto pieces = GearBag::getInstance().fitting(member, slot);
            if (pieces.empty()) continue;
            ServerLink::getInstance().send("equip_dress",
                                           {{"equip", pieces.front()->id}, {"member", id}, {"pos", slot}});
            return true;
        }
    }
    return false;
}

// The first line of what somebody wears.
bool Newcomer::polish() {
    for (const auto& [id, member] : staff().getMembers()) {
        for (const std::string& worn : member.equip) {
            const GearPiece* const piece = GearBag::getInstance().find(worn);
            const auto* const rate = piece ? PolishRateRow::get(piece->model->grade) : nullptr;
            if (!rate || !canPay({rate->money, 0}, "polish")) continue;
            ServerLink::getInstance().send("equip_enchant", {{"equip", worn}, {"pos", 1}});
            return true;
        }
    }
    return false;
}

// A short course for a doctor, in the trade of the first clinic.
bool Newcomer::study() {
    constexpr int trade = 100;
    for (const auto& [id, member] : staff().getMembers()) {
        for (const auto& [room_type, skill] : member.skill_data) {
            if (!skill.course) continue;
            if (skill.course->left() > 0) return false;
            ServerLink::getInstance().send(
                "study", {{"state", "2"}, {"m_id", id}, {"study_room_type", std::to_string(room_type)}});
            return true;
        }
    }
    // In a contest everybody is needed.
    if (goesOn(Busy::stage) || goesOn(Busy::tournament)) return false;
    const auto& places = RoomMgr::getInstance().getAllRooms();
    const auto room = std::ranges::find_if(places, [](const auto& one) {
        return one.second->getRoomType() == study_room && one.second->getRoomStatus() == RoomStatus::active;
    });
    const auto* const pupil = weakest(doctor);
    const StudyOffer& course = study_offers.front();
    const double now = engine::clock().now();
    if (room == places.end() || !pupil || now < next_course_ || !canPay({course.price, 0}, "a course"))
        return false;
    next_course_ = now + 600;
    ServerLink::getInstance().send("study", {{"state", "1"},
                                             {"room_id", room->first},
                                             {"m_id", pupil->id},
                                             {"time", course.seconds},
                                             {"study_room_type", std::to_string(trade)}});
    app().record<StudyRequest>() = {room->first, pupil->id};
    return true;
}

// With what the cabinet holds, and with books.
bool Newcomer::teach() {
    const auto* const pupil = nextPupil();
    if (!pupil || pupil->star >= top_star) return false;
    auto& safes = Safes::getInstance();
    if (safes.share(Safe::cabinet) >= 0.5f) {
        safes.requestDistributeExp(pupil->id, safes.info(Safe::cabinet).Filled);
        return true;
    }
    for (int book = first_book; book <= last_book; ++book) {
        if (Belongings::getInstance().owned(book) <= 0) continue;
        ServerLink::getInstance().send("use_expbook", {{"item", book}, {"m_id", pupil->id}});
        return true;
    }
    return false;
}
