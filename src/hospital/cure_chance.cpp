#include "hospital/cure_chance.h"

#include <algorithm>

#include "data/care_rules.h"
#include "data/perks.h"

namespace hospital {

std::optional<double> cureChance(const Hospital& hospital, const Regulars& regulars, int disease, Id chosen,
                                 int more_levels) {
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
        for (const Room& room : hospital.rooms) {
            if (room.type != type || (only && only->type == type && only != &room)) continue;
            const Id member = regulars.in(hospital, room);
            if (!hospital.people.find(member)) continue;
            const Staff& staff = hospital.staff(member);
            conditions.from_equipment = staff.cure_from_equipment;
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

std::optional<double> cureChanceIn(const Hospital& hospital, const Regulars& regulars, Id id,
                                   int more_levels) {
    const Room* const room = hospital.rooms.find(id);
    if (!room) return std::nullopt;
    double cured = 0, come = 0;
    for (const auto& [disease, part] : diseasesThatCome(hospital.conditions.level)) {
        bool comes_here = false;
        for (int step = 1; step <= treatment_step; ++step)
            comes_here |= getTargetRoom(disease, step) == room->type;
        const auto chance =
            comes_here ? cureChance(hospital, regulars, disease, id, more_levels) : std::nullopt;
        if (!chance) continue;
        cured += part * *chance;
        come += part;
    }
    return come > 0 ? std::optional(cured / come) : std::nullopt;
}

}  // namespace hospital
