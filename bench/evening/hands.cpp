#include "evening/hands.h"

#include <algorithm>
#include <cstdio>
#include <cstring>

#include "app/contests/emergencies.h"
#include "app/contests/stage_mgr.h"
#include "app/life/on_show.h"
#include "data/patients.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "hospital/care.h"
#include "hospital/diseases.h"
#include "hospital/hazards.h"
#include "hospital/lines.h"

using hospital::Doing;
using hospital::Hold;

void UseOfTime::tell() const {
    std::printf(
        "        s: asleep %d slipped %d scared %d free %d line %d (head can't go %d) inside %d care %d walk "
        "%d "
        "device %d other %d | rooms without staff %d raises %d | slept %d fires %d clouds %d litter/s %d | "
        "taps "
        "%d moves %d\n",
        asleep, slipped, scared, free, line, blocked, inside, care, walking, device, other,
        rooms_without_staff, raises, slept, fires, clouds, litter, taps, moves);
}

Hands::Kind Hands::kindOf(const char* name) {
    const std::string_view is = name ? name : "builder";
    return is == "nobody"     ? Kind::nobody
           : is == "slow"     ? Kind::slow
           : is == "ordinary" ? Kind::ordinary
           : is == "good"     ? Kind::good
                              : Kind::builder;
}

void Hands::watch(const hospital::Hospital& now) {
    for (const hospital::Person& person : now.people) {
        if (person.isStaff()) use.raises += now.staff(person.id).wants_raise;
        if (!person.isPatient() || person.isGoing()) continue;
        int& spent = person.held.why == Hold::asleep                                        ? use.asleep
                     : person.held.why == Hold::slipped                                     ? use.slipped
                     : person.held.why == Hold::scared                                      ? use.scared
                     : person.doing == Doing::free                                          ? use.free
                     : person.doing == Doing::in_line                                       ? use.line
                     : person.doing == Doing::waiting                                       ? use.inside
                     : person.doing == Doing::in_care                                       ? use.care
                     : person.doing == Doing::to_device || person.doing == Doing::at_device ? use.device
                     : person.walker.moving                                                 ? use.walking
                                                                                            : use.other;
        ++spent;
        if (person.held.why == Hold::asleep && since_.emplace(std::pair(9, person.id), 0).second) ++use.slept;
        if (person.held.why != Hold::asleep) since_.erase({9, person.id});
    }
    for (const hospital::Room& room : now.rooms) {
        const hospital::Person* const first =
            room.pwlst.empty() ? nullptr : now.people.find(room.pwlst.front());
        use.blocked += first && first->isHeld();
        use.rooms_without_staff += !room.pwlst.empty() && room.worktype && room.memberIds.empty();
    }
    for (const hospital::Hazard& one : now.hazards)
        if (since_.emplace(std::pair(8, one.id), 0).second)
            ++(one.kind == hospital::Hazard::Kind::fire ? use.fires : use.clouds);
    use.litter += static_cast<int>(now.litter.size());
}

void Hands::play() {
    auto* const own = OnShow::getInstance().own();
    const double now = engine::clock().now();
    if (!own || (!StageMgr::getInstance().isPlay() && !Emergencies::getInstance().present()) ||
        now < next_look_)
        return;
    next_look_ = now + 1;
    watch(*own);
    if (kind_ <= Kind::builder || now < next_tap_) return;
    const double pause = kind_ == Kind::slow ? 8 : kind_ == Kind::ordinary ? 3 : 2;
    if (wakeOne(*own) || clearOne(*own)) {
        ++use.taps;
        next_tap_ = now + pause;
    } else if (kind_ == Kind::good && orderLine(*own)) {
        // Three taps: the patient, its line, its new place.
        ++use.moves;
        next_tap_ = now + 2 * pause;
    }
}

// Nobody answers at once.
bool Hands::seen(hospital::Id id, int what) {
    const double now = engine::clock().now();
    const double notices = kind_ == Kind::slow ? 10 : kind_ == Kind::ordinary ? 3 : 2;
    return now - since_.emplace(std::pair(what, id), now).first->second >= notices;
}

bool Hands::wakeOne(hospital::Hospital& hospital) {
    hospital::Id best;
    for (const hospital::Person& person : hospital.people) {
        if (person.held.why != Hold::asleep) {
            since_.erase({1, person.id});
            continue;
        }
        if (!seen(person.id, 1)) continue;
        const hospital::Room* const room = hospital.rooms.find(person.room);
        const bool first = room && !room->pwlst.empty() && room->pwlst.front() == person.id;
        if (!best || first) best = person.id;
    }
    return best && wake(hospital, best);
}

bool Hands::clearOne(hospital::Hospital& hospital) {
    for (const hospital::Hazard& hazard : hospital.hazards) {
        if (seen(hazard.id, 2)) return clearHazard(hospital, hazard.id);
    }
    return false;
}

// Whoever is nearest to the goal goes first.
bool Hands::orderLine(hospital::Hospital& hospital) {
    if (!StageMgr::getInstance().isPlay()) return false;
    const vexa_table_stage& row = StageMgr::getInstance().row();
    const bool asks = row.patient_id[0] || row.patient_id[1];
    const auto worth = [&](hospital::Id id) {
        const hospital::Patient& patient = hospital.patient(id);
        const int counts = asks && row.asksFor(patient.m) ? 20 : 0;
        return counts + (patient.p1 == 1 && !patient.visitrecept ? 0 : patient.p1);
    };
    int gain = 0;
    hospital::Id who, where;
    for (const hospital::Room& room : hospital.rooms) {
        if (room.pwlst.size() < 2 || room.type == 103) continue;
        const int head = worth(room.pwlst.front());
        for (const hospital::Id id : room.pwlst) {
            if (worth(id) - head <= gain) continue;
            gain = worth(id) - head;
            who = id;
            where = room.id;
        }
    }
    if (!gain) return false;
    hospital::resetPatientOrder(hospital, who, where, 1);
    return true;
}
