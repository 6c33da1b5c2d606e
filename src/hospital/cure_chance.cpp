/*
 * Estimates how likely patients are to be cured, and how many more could be treated with further
 * research or another room. One disease is followed step by step through its target rooms: each
 * step's cure rate feeds the next, and rooms of one type are averaged. The chance for a whole room
 * weighs these results by how often each disease comes, and the hourly figure for a newcomer
 * builds on that. The gain from research or a room instead compares the shares of diseases that
 * can be treated before and after. The hospital is only read, so it can be asked about changes
 * that haven't happened.
 */
#include "hospital/cure_chance.h"

#include <algorithm>
#include <cmath>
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
            // With several rooms missing, the one of the latest step stays here, while
            // can_be_built needs every one of them to be unlocked. A type without a row counts as
            // one that can't be built.
            missing = type;
            const auto* const row = RoomTypeRow::get(type);
            can_be_built &= row && row->unlock_lv <= hospital_level;
        }
        const int treated_in = getTargetRoom(disease, treatment_step);
        // Only the research of the treating room decides whether a disease is locked. An unlocked
        // disease that lacks a room counts nowhere, since this research isn't what it waits for.
        if (!isDiseaseLocked(treated_in, disease, hospital.conditions.researchOf(treated_in))) {
            if (!missing) now += part;
        } else if (can_be_built && !isDiseaseLocked(treated_in, disease, level.id)) {
            (missing ? with_another_room : more) += part;
            if (missing) lacks = missing;
        }
    }
    // Without a share to compare with there would be a division by zero. The empty result has 0
    // percent, which treatedMoreSoon takes as no help at this level.
    if (now <= 0) return {};
    // Diseases that need another room count only if nothing is gained without one. With now 0.5,
    // more 0.1 and with_another_room 0.2 the result is 20 percent, and lacks stays 0.
    return more > 0 ? TreatedMore{100 * more / now, hospital_level}
                    : TreatedMore{100 * with_another_room / now, hospital_level, lacks};
}

// By the first room of this type.
TreatedMore treatedMoreAt(const Hospital& hospital, int room_type, int hospital_level) {
    // The new type counts as built already, so has_all tells what would be treated with it, and
    // needs_it whether that is owed to it.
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
    // The present level is tried too, so at level 20 the search goes from 20 to 30. The type of
    // `by` chooses between the two versions of treatedMoreAt.
    for (int later = now; later <= now + soon; ++later) {
        if (const auto more = treatedMoreAt(hospital, by, later); more.percent > 0) return more;
    }
    return {};
}

// What might be different in the room that is looked at.
struct Instead {
    int more_levels = 0, more_cure = 0;
    // Not owned. When it is set, it takes the place of the regular in the chosen room, and
    // more_cure goes unused there.
    const StaffMember* newcomer = nullptr;
};

std::optional<double> chanceWith(const Hospital& hospital, const Regulars& regulars, int disease, Id chosen,
                                 const Instead& instead) {
    const Conditions& now = hospital.conditions;
    // Null if no such room is chosen; then all rooms of a type count at every step.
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
        // Each room of this step starts from the same rate, so rooms side by side don't build on
        // one another.
        const int before = conditions.rate;
        for (const Room& room : hospital.rooms) {
            // The chosen room shuts out others only at steps of its own type. At the other steps
            // the patient may still go to any of them.
            if (room.type != type || (only && only->type == type && only != &room)) continue;
            const bool is_chosen = only == &room, is_new = is_chosen && instead.newcomer;
            const Id member = regulars.in(hospital, room);
            const Staff* const staff = hospital.people.find(member) ? &hospital.staff(member) : nullptr;
            // A room without a regular doesn't enter the average, but a newcomer can fill the
            // chosen one.
            if (!staff && !is_new) continue;
            conditions.from_equipment = is_new ? 0 : staff->cure_from_equipment;
            conditions.rate = before + (is_chosen && !is_new ? extraCure(*staff, instead.more_cure) : 0);
            const CureProgress progress =
                calculateRate({.room_type = type,
                               .room_level = room.level + (is_chosen ? instead.more_levels : 0),
                               .disease = disease,
                               .step = step},
                              is_new ? *instead.newcomer : staff->member(), conditions);
            ++rooms;
            rate += progress.rate;
            percents += progress.percent;
        }
        // One goes into whichever is free.
        if (!rooms) return std::nullopt;
        // Both averages drop the fraction: rates of 120 and 151 in two rooms give 135 for the next
        // step.
        conditions.rate = rate / rooms;
        percent = percents / rooms;
    }
    return std::min(percent, 100) / 100.0;
}

// Of all who come to a room.
std::optional<double> chanceIn(const Hospital& hospital, const Regulars& regulars, Id id,
                               const Instead& instead) {
    const Room* const room = hospital.rooms.find(id);
    if (!room) return std::nullopt;
    double cured = 0, come = 0;
    for (const auto& [disease, part] : diseasesThatCome(hospital.conditions.level)) {
        bool comes_here = false;
        for (int step = 1; step <= treatment_step; ++step)
            comes_here |= getTargetRoom(disease, step) == room->type;
        const auto chance = comes_here ? chanceWith(hospital, regulars, disease, id, instead) : std::nullopt;
        // A disease without a chance is left out of both sums, so it doesn't pull the average
        // down. Parts of 0.3 at a chance of 0.5 and 0.1 at 0.9 give 0.24 / 0.4 = 0.6.
        if (!chance) continue;
        cured += part * *chance;
        come += part;
    }
    return come > 0 ? std::optional(cured / come) : std::nullopt;
}

}  // namespace

// The fraction is dropped: an ability of 130 with 20 from equipment, at 15 percent, gives 22.
int extraCure(const Staff& staff, int percent) {
    return (cureAbility(staff.member()).total() + staff.cure_from_equipment) * percent / 100;
}

std::optional<double> cureChance(const Hospital& hospital, const Regulars& regulars, int disease, Id room,
                                 int more_levels, int more_cure) {
    return chanceWith(hospital, regulars, disease, room, {more_levels, more_cure});
}

std::optional<double> cureChanceIn(const Hospital& hospital, const Regulars& regulars, Id room,
                                   int more_levels, int more_cure) {
    return chanceIn(hospital, regulars, room, {more_levels, more_cure});
}

int helpedInAnHour(const Hospital& hospital, const Regulars& regulars, Id id, const StaffMember& newcomer) {
    constexpr int hour = 3600;
    const Room* const room = hospital.rooms.find(id);
    if (!room) return 0;
    const Conditions& now = hospital.conditions;
    const int time =
        calculateCd({.room_type = room->type, .room_level = room->level, .step = treatment_step}, newcomer,
                    {.research = now.researchOf(room->type), .buffs = now.rate(perk::working_time)});
    // At the desk nobody is cured.
    const double get_well = chanceIn(hospital, regulars, id, {.newcomer = &newcomer}).value_or(1);
    // A time of 0 counts as one second, so that nothing is divided by zero. At 120 seconds and a
    // chance of 0.75 it is 22.5, rounded to 23.
    return static_cast<int>(std::lround(get_well * hour / std::max(1, time)));
}

TreatedMore treatedMore(const Hospital& hospital, const ResearchRow& level) {
    // Many levels only make the rooms faster.
    return level.unlock_disease.front() ? treatedMoreSoon(hospital, level) : TreatedMore();
}

// A second room of a type opens no further disease, so if there is one already the answer is 0
// percent.
TreatedMore treatedMoreWith(const Hospital& hospital, int room_type) {
    for (const Room& room : hospital.rooms) {
        if (room.type == room_type) return {};
    }
    return treatedMoreSoon(hospital, room_type);
}

}  // namespace hospital
