#include "hospital/cure_chance.h"

#include <algorithm>
#include <set>

#include "data/care_rules.h"
#include "data/perks.h"
#include "data/rooms.h"

namespace hospital {
namespace {

TreatedMore treatedMoreAt(const Hospital& hospital, const ResearchRow& level, int hospital_level) {
    std::set<int> rooms = {0};  // a step that isn't needed
    for (const Room& room : hospital.rooms) rooms.insert(room.type);
    double now = 0, more = 0, with_another_room = 0;
    int lacks = 0;
    for (const auto& [disease, part] : diseasesThatCome(hospital_level)) {
        int missing = 0;
        bool can_be_built = true;
        for (int step = 1; step <= treatment_step; ++step) {
            const int type = getTargetRoom(disease, step);
            if (rooms.contains(type)) continue;
            missing = type;
            const auto* const row = RoomTypeRow::get(type);
            can_be_built &= row && row->unlock_lv <= hospital_level;
        }
        const int treated_in = getTargetRoom(disease, treatment_step);
        if (!isDiseaseLocked(treated_in, disease, hospital.conditions.researchOf(treated_in))) {
            if (!missing) now += part;
        } else if (can_be_built && !isDiseaseLocked(treated_in, disease, level.id)) {
            (missing ? with_another_room : more) += part;
            if (missing) lacks = missing;
        }
    }
    if (now <= 0) return {};
    return more > 0 ? TreatedMore{100 * more / now, hospital_level}
                    : TreatedMore{100 * with_another_room / now, hospital_level, lacks};
}

// By the first room of this type.
TreatedMore treatedMoreAt(const Hospital& hospital, int room_type, int hospital_level) {
    std::set<int> rooms = {0, room_type};
    for (const Room& room : hospital.rooms) rooms.insert(room.type);
    double now = 0, more = 0;
    for (const auto& [disease, part] : diseasesThatCome(hospital_level)) {
        bool needs_it = false, has_all = true;
        for (int step = 1; step <= treatment_step; ++step) {
            const int type = getTargetRoom(disease, step);
            needs_it |= type == room_type;
            has_all &= rooms.contains(type);
        }
        const int treated_in = getTargetRoom(disease, treatment_step);
        if (has_all && !isDiseaseLocked(treated_in, disease, hospital.conditions.researchOf(treated_in)))
            (needs_it ? more : now) += part;
    }
    return now > 0 ? TreatedMore{100 * more / now, hospital_level} : TreatedMore();
}

// The first of the next levels of the hospital at which it helps.
template <class What>
TreatedMore treatedMoreSoon(const Hospital& hospital, const What& by) {
    constexpr int soon = 10;
    const int now = hospital.conditions.level;
    for (int later = now; later <= now + soon; ++later) {
        if (const auto more = treatedMoreAt(hospital, by, later); more.percent > 0) return more;
    }
    return {};
}

}  // namespace

int extraCure(const Staff& staff, int percent) {
    return (cureAbility(staff.member()).total() + staff.cure_from_equipment) * percent / 100;
}

std::optional<double> cureChance(const Hospital& hospital, const Regulars& regulars, int disease, Id chosen,
                                 int more_levels, int more_cure) {
    const Conditions& now = hospital.conditions;
    const Room* const only = hospital.rooms.find(chosen);
    CureConditions conditions{.needed = neededCureValue(disease, PatientEvent::normal, now.level),
                              .bonus = std::min(now.points(perk::more_cure), 50),
                              .buffs = now.rate(perk::cure)};
    int percent = 0;
    for (int step = 1; step <= treatment_step; ++step) {
        const int type = getTargetRoom(disease, step);
        // Whoever is well by then needs no more diagnosis.
        if (!type || (step < treatment_step && percent >= 100)) continue;
        int rooms = 0, rate = 0, percents = 0;
        const int before = conditions.rate;
        for (const Room& room : hospital.rooms) {
            if (room.type != type || (only && only->type == type && only != &room)) continue;
            const Id member = regulars.in(hospital, room);
            if (!hospital.people.find(member)) continue;
            const Staff& staff = hospital.staff(member);
            conditions.from_equipment = staff.cure_from_equipment;
            conditions.rate = before + (only == &room ? extraCure(staff, more_cure) : 0);
            const CureProgress progress =
                calculateRate({.room_type = type,
                               .room_level = room.level + (only == &room ? more_levels : 0),
                               .disease = disease,
                               .step = step},
                              staff.member(), conditions);
            ++rooms;
            rate += progress.rate;
            percents += progress.percent;
        }
        // One goes into whichever is free.
        if (!rooms) return std::nullopt;
        conditions.rate = rate / rooms;
        percent = percents / rooms;
    }
    return std::min(percent, 100) / 100.0;
}

std::optional<double> cureChanceIn(const Hospital& hospital, const Regulars& regulars, Id id, int more_levels,
                                   int more_cure) {
    const Room* const room = hospital.rooms.find(id);
    if (!room) return std::nullopt;
    double cured = 0, come = 0;
    for (const auto& [disease, part] : diseasesThatCome(hospital.conditions.level)) {
        bool comes_here = false;
        for (int step = 1; step <= treatment_step; ++step)
            comes_here |= getTargetRoom(disease, step) == room->type;
        const auto chance =
            comes_here ? cureChance(hospital, regulars, disease, id, more_levels, more_cure) : std::nullopt;
        if (!chance) continue;
        cured += part * *chance;
        come += part;
    }
    return come > 0 ? std::optional(cured / come) : std::nullopt;
}

TreatedMore treatedMore(const Hospital& hospital, const ResearchRow& level) {
    // Many levels only make the rooms faster.
    return level.unlock_disease.front() ? treatedMoreSoon(hospital, level) : TreatedMore();
}

TreatedMore treatedMoreWith(const Hospital& hospital, int room_type) {
    for (const Room& room : hospital.rooms) {
        if (room.type == room_type) return {};
    }
    return treatedMoreSoon(hospital, room_type);
}

}  // namespace hospital
