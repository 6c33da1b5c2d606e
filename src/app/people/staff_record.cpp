/*
 * Brings one person in the simulation up to date with its roster record. Maxima, abilities, skills
 * and study flow from the roster into the hospital at each call; health and morale do so only at
 * the first and flow back to the roster from then on. The person must already exist in the
 * hospital.
 */
#include "app/people/staff_record.h"

#include <algorithm>

#include "app/staff/lessons.h"
#include "app/staff/staff_roster.h"
#include "hospital/studies.h"

void copyRecord(hospital::Hospital& hospital, hospital::Id id, RosterMember& member) {
    hospital.people.find(id)->model = member.image();
    hospital::Staff& staff = hospital.staff(id);
    // Read before the next line fills max_hp, as a zero there marks somebody not yet copied.
    const bool is_new = !staff.max_hp;
    staff.max_hp = member.getMaxHp();
    staff.max_morale = member.getMaxMorale();
    if (is_new) {
        staff.hp = member.hp;
        staff.morale = member.morale;
        if (const auto seconds = static_cast<int>(member.buffer_end_time))
            staff.heal_until = hospital.now + hospital::seconds(seconds);
    }
    // Whoever takes something off may be able to have less.
    staff.hp = std::min(staff.hp, staff.max_hp);
    staff.morale = std::min(staff.morale, staff.max_morale);
    // The values go back after the cut: with hp at 90 and a maximum that fell to 80, both sides
    // hold 80.
    member.hp = staff.hp;
    member.morale = staff.morale;

    const StaffMember abilities = member.abilities();
    staff.star = abilities.star;
    staff.gear_level = abilities.gear_level;
    staff.has_statue = abilities.has_statue;
    staff.union_bonus = abilities.union_bonus;
    staff.cure_from_equipment = member.getEquipBufferByMember(StaffAttribute::cure);
    staff.speed_from_equipment = member.getEquipBufferByMember(StaffAttribute::work_speed);
    staff.charm = member.getMood();
    staff.skills.clear();
    for (const auto& [room_type, skill] : member.skill_data) {
        if (skill.level) staff.skills[room_type] = *skill.level;
    }
    const MemberSkillRecord* const study = studyOf(member.id);
    // Called without a study, too: then room type and time are both 0.
    learn(hospital, id, study ? study->room_type : 0, hospital::seconds(study ? study->course->left() : 0));
}
