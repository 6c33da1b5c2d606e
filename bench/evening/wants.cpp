/*
 * Lives an hour of the player's hospital several times over, takes the mean as the usual hour, and
 * prints what a change would cost and bring beside it. A changed hospital is a copy put through
 * the same lives, so the usual hour has to be known first: the constructor works it out and the
 * tell methods only read it. Patients, research and rooms are lived through again, while upgrades
 * and applicants take their gain from the game's own estimate. For rooms both are at hand, and the
 * two are compared.
 */
#include "evening/wants.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>

#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/progress/best_buys.h"
#include "app/progress/better_rooms.h"
#include "app/progress/research.h"
#include "app/progress/sought_patients.h"
#include "app/rooms/room_mgr.h"
#include "app/staff/staff_roster.h"
#include "data/applicants.h"
#include "data/crowd.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/workplaces.h"
#include "hospital/experience.h"
#include "hospital/outlook.h"
#include "hospital/rooms.h"

namespace {

using hospital::Hospital, hospital::Hour;

// The average of some lives. Each has its own luck, and the same one whatever has changed.
Hour hourOf(Hospital present, int lives, double pace = 1) {
    // Lives must be at least 1, because the sum is divided by it. The outlook is lived in steps of
    // 60 seconds until it is over, and the hospital is a copy, so reseeding its chance leaves the
    // caller's alone.
    Hour sum;
    for (int life = 0; life < lives; ++life) {
        present.chance = engine::Random(static_cast<std::uint64_t>(life));
        hospital::Outlook outlook(present, pace,
                                  {hospital::seconds(SoughtPatients::pause), SoughtPatients::send});
        while (!outlook.isOver()) outlook.live(hospital::seconds(60));
        sum += outlook.hour();
    }
    sum *= 1. / lives;
    return sum;
}

// An id without a row changes nothing, so withAnother can pass on a change that needs no research.
Hospital withResearch(Hospital hospital, int reached) {
    if (const auto* const row = ResearchRow::get(reached))
        hospital.conditions.research[row->room_type] = row->id;
    return hospital;
}

Hospital withAnother(const Hospital& hospital, int type) {
    const HourChange change = anotherRoom(type);
    Hospital changed = withResearch(hospital, change.research);
    buildAnother(changed, change.another_room);
    return changed;
}

// What the price and the gain are of an hour.
class Wants {
 public:
    // The hospital is kept by reference and has to outlive this object.
    Wants(const Hospital& own, int lives) : own_(own), lives_(lives), usual_(hourOf(own, lives)) {
        std::printf("level %d: %lld coins; an hour has %.0f coins, %.0f cures and %.0f deaths\n",
                    own.conditions.level, static_cast<long long>(HospitalInfo::getInstance().getCoins()),
                    usual_.coins, usual_.cured, usual_.deaths);
    }

    // Of a hundred who are cured: what a visit teaches goes by it.
    void tellVisitors() const {
        std::printf("  visitors:");
        for (const auto& [type, part] : hospital::waysToCure(usual_.diseases)) {
            // Type 0 is left out, so the printed shares can add up to less than 100.
            if (type) std::printf(" %d: %.0f", type, 100 * part);
        }
        std::puts("");
    }

    // As many as may come, and the fewest.
    void tellPatients() const {
        // The choice changes the pace alone and costs nothing, hence a price of 0.
        for (const int choice : {1, 6}) tell("patients", choice, 0, hourOf(own_, lives_, paceOf(choice)));
    }

    void tellUpgrades() const {
        for (const Upgrade& one : upgrades())
            if (one.can_begin) tell("upgrade", one.kind, one.cost, one.more.percent, one.coins);
    }

    void tellApplicants() const {
        auto& staff = StaffRoster::getInstance();
        for (const int job : {1, 2}) {
            for (const EmployeeRow* const one : staff.getRecruitListByType(job)) {
                const int stars = staff.starOfRecruit(*one);
                const auto place = bestPlaceFor(job, stars);
                if (place)
                    tell(job == 1 ? "doctor" : "nurse", stars, applicantPrice(*one, stars).money,
                         place->more.percent, 0);
            }
        }
    }

    void tellResearch() const {
        for (const auto& line : Research::getInstance().lines()) {
            // The price stands in the row already reached, the effect in the one after it. A line
            // without a next row has nothing to offer.
            if (line.state == Research::Line::State::open && line.next)
                tell("research", line.reached->room_type, line.reached->upgrade_money,
                     hourOf(withResearch(own_, line.next->id), lives_));
        }
    }

    // How many are felt.
    int tellRooms() const {
        constexpr double is_felt = 1.03;
        int felt = 0;
        // Asked once before the loop, since it goes through all room types itself.
        const std::map<int, double> said = foretold();
        double most = 0, too_high = 0, wrong = 0, promising = 0;
        for (const RoomTypeRow& type : RoomTypeRow::all()) {
            const auto price = roomPrice(type.id, RoomMgr::getInstance().getRoomCountByType(type.id));
            if (!price || !treatsPatients(type.id) || type.unlock_lv > own_.conditions.level) continue;
            const Hour hour = hourOf(withAnother(own_, type.id), lives_);
            const auto line = usual_.lines.find(type.id);
            const double waiting = line == usual_.lines.end() ? 0 : line->second;
            const double more = 100 * (hour.learned / usual_.learned - 1);
            const auto told = said.find(type.id);
            // A type the game says nothing of counts as a promise of 0.
            const double says = told == said.end() ? 0 : told->second;
            if (says > most) most = says, too_high = says - more;
            // A loss counts as no gain: 2 % said and -1 % lived make an error of 2 points, not 3.
            // Types where neither side sees a gain stay out of the mean, or they would make the
            // game look more exact.
            if (says > 0 || more > 0) ++promising, wrong += std::abs(says - std::max(more, 0.));
            // No line break here, because tell completes the line.
            std::printf("%4.1f wait, says %+5.1f %%", waiting, says);
            tell(isPlaceLeftFor(type.id) ? "room" : "on new land", type.id, price->money, hour);
            felt += hour.learned >= is_felt * usual_.learned;
        }
        // With no promising room the divisor is 1, which gives 0 instead of a division by zero.
        std::printf("level %d: the game is wrong by %.1f points, and %+.1f too high where it says most\n",
                    own_.conditions.level, wrong / std::max(promising, 1.), too_high);
        return felt;
    }

 private:
    // The price is told as the time the usual hour takes to earn it: 500 coins at 2000 an hour are
    // 15 minutes.
    void tell(const char* what, int kind, long long cost, double percent, double more_coins) const {
        std::printf("  %-11s %3d %8lld coins, %5.1f min: %+5.1f %% XP, %+5.1f %% coins\n", what, kind, cost,
                    60. * static_cast<double>(cost) / usual_.coins, percent, 100 * more_coins / usual_.coins);
    }
    // Turns a lived hour into differences from the usual one: 110 learned against 100 is +10 %.
    void tell(const char* what, int kind, long long cost, const Hour& hour) const {
        tell(what, kind, cost, 100 * (hour.learned / usual_.learned - 1), hour.coins - usual_.coins);
    }

    const Hospital& own_;
    int lives_;
    Hour usual_;
};

}  // namespace

std::map<int, double> foretold() {
    std::map<int, double> said;
    for (const RoomTypeRow& type : RoomTypeRow::all()) {
        // The same conditions as in tellRooms, so that both speak of the same rooms. The price is
        // asked for last, only for types that pass the others.
        const bool is_offered = treatsPatients(type.id) &&
                                type.unlock_lv <= OnShow::getInstance().own()->conditions.level &&
                                roomPrice(type.id, RoomMgr::getInstance().getRoomCountByType(type.id));
        const auto brought = is_offered ? broughtBy(anotherRoom(type.id)) : std::nullopt;
        // A type without an estimate gets no entry, which keeps it apart from one that is said to
        // bring 0.
        if (brought) said[type.id] = brought->learned.percent;
    }
    return said;
}

int tellWants(int lives) {
    const Wants wants(*OnShow::getInstance().own(), lives);
    wants.tellVisitors();
    wants.tellPatients();
    wants.tellUpgrades();
    wants.tellApplicants();
    wants.tellResearch();
    return wants.tellRooms();
}
