/*
 * Puts into effect what a member's special skill does for patients, at the desk and around each
 * step of care. A table ties a skill to a function and says when it runs: receive looks it up at
 * the desk, prepare before a step and assist after it. Two skills stand outside that table:
 * sacrifice runs at the end of assist, and treatLine deals with a whole line of waiting patients.
 * Lasting results go into the hospital's patients and staff, and hospital.tell reports what is to
 * be shown.
 */
#include "hospital/special_staff.h"

#include <algorithm>
#include <array>

#include "data/care_rules.h"
#include "data/rooms.h"
#include "hospital/care.h"
#include "hospital/needs.h"

namespace hospital {

namespace {

// A patient gains some cure value of somebody else's treatment.
void gainFrom(Hospital& hospital, Id id, int amount, Shown shown) {
    Patient& patient = hospital.patient(id);
    // The need caps the gain, but a rate already above it is never pulled down. With 100 needed,
    // 90 and a gain of 20 make 100, while 120 stays 120.
    patient.rate = std::max(patient.rate, std::min(patient.rate + amount, neededCure(hospital, id)));
    hospital.tell(Effect{id, shown, amount});
}

// --- Before a step. Each of these belongs to one face.

void weaken(Hospital& hospital, Work& work, const Staff& staff) {
    Patient& patient = hospital.patient(work.patient.id);
    // Told only the first time, though the value below is set anew on each call: a later helper
    // without full gear turns a 2 back into a 1.
    if (!patient.needs_less) hospital.tell(Effect{work.patient.id, Shown::weakened, staff.gear_level});
    patient.needs_less = staff.isInFullGear() ? 2 : 1;
}

void giveCandy(Hospital& hospital, Work& work, const Staff& staff) {
    if (!hospital.chance.happens(staff.isInFullGear() ? 35 : 20)) return;
    hospital.patient(work.patient.id).candy = staff.gear_level;
    hospital.tell(Effect{work.patient.id, Shown::gets_candy, staff.gear_level});
}

void cureWhole(Hospital& hospital, Work& work, const Staff& staff) {
    Patient& patient = hospital.patient(work.patient.id);
    const int missing = neededCure(hospital, work.patient.id) - patient.rate;
    // Leaving before anything is written keeps the charge for a patient who still lacks something.
    if (hospital.now < staff.charged_at || missing <= 0) return;
    patient.rate += missing;
    // The staff parameter is const, so the pause is written through the hospital's own record.
    hospital.staff(work.member.id).charged_at = hospital.now + full_cure_pause;
    hospital.tell(Effect{work.patient.id, Shown::gains_cure, missing});
    hospital.tell(Effect{work.patient.id, Shown::fully_cured});
}

void careFor(Hospital& hospital, Work& work, const Staff& staff) {
    Patient& patient = hospital.patient(work.patient.id);
    if (patient.p1 >= treatment_step || !hospital.chance.happens(staff.isInFullGear() ? 40 : 20)) return;
    patient.is_cared = true;
    // Once set it stays set, even if a member without full gear cares for the same patient later.
    patient.not_dead = patient.not_dead || staff.isInFullGear();
    hospital.tell(Effect{work.patient.id, Shown::cared_for});
}

// --- After it.

void hurryUp(Hospital& hospital, Work& work, const Staff& staff) {
    work.patient.pace = 30;
    work.patient.pace_until = hospital.now + seconds(staff.isInFullGear() ? 30 : 10);
}

// Everybody with the same disease learns from it, once.
void share(Hospital& hospital, Work& work, const Staff& staff) {
    // A tenth of the gain, or a fifth in full gear, rounded up: a gain of 25 gives 3, or 5. No
    // gain gives 0 and ends here.
    const int amount = (work.gain() * (staff.isInFullGear() ? 2 : 1) + 9) / 10;
    if (amount <= 0) return;
    const int disease = hospital.patient(work.patient.id).m;
    for (const Person& person : hospital.people) {
        if (!person.isPatient() || person.id == work.patient.id || person.isGoing()) continue;
        Patient& other = hospital.patient(person.id);
        // The disease is compared first, so that has_shared is only set for those who do learn
        // something now.
        if (other.m != disease || std::exchange(other.has_shared, true)) continue;
        gainFrom(hospital, person.id, amount, Shown::learns_from_other);
    }
}

// Nothing is spent on whoever is cured anyway.
void saveFromDeath(Hospital& hospital, Work& work, const Staff& staff) {
    if (hospital.patient(work.patient.id).p1 < treatment_step || !staff.isInFullGear() || work.reached ||
        hospital.death_protections <= 0)
        return;
    --hospital.death_protections;
    work.complete();
    hospital.tell(SkillUsed{work.member.id, staff.kind->special()});
    hospital.tell(Effect{work.member.id, Shown::protected_from_death});
}

// Serves two skills, of which the table lets just one work at the desk as well. Without full gear
// it does nothing.
void openPortal(Hospital& hospital, Work& work, const Staff& staff) {
    constexpr int nurse = 2;
    if (staff.isInFullGear())
        hospital.patient(work.patient.id).portal =
            staff.kind->tp == nurse ? Patient::Portal::pink : Patient::Portal::blue;
}

void letGlow(Hospital& hospital, Work& work, const Staff& staff) {
    Patient& patient = hospital.patient(work.patient.id);
    if (patient.glow) return;
    // Three hundredths of the member's cure ability, or four in full gear, rounded up: 250 gives
    // 8, or 10. A glow that is already there is kept, whoever comes next.
    const int cure = cureAbility(staff.member()).total() + staff.cure_from_equipment;
    patient.glow = (cure * (staff.isInFullGear() ? 4 : 3) + 99) / 100;
    hospital.tell(Effect{work.patient.id, Shown::glows});
}

void pourTea(Hospital& hospital, Work& work, const Staff& staff) {
    if (work.gain() <= 0 || work.miracle || !staff.isInFullGear()) return;
    Needs& needs = hospital.patient(work.patient.id).needs;
    needs.warmth = needs.drink = 100;
    hospital.tell(Effect{work.patient.id, Shown::drinks_tea});
}

// One or two patients outside, in the same land, gain as much.
void passOn(Hospital& hospital, Work& work, const Staff& staff) {
    if (work.gain() <= 0 || !hospital.chance.happens(15)) return;
    const int most = staff.isInFullGear() ? 2 : 1;
    int left = most;
    for (const Person& person : hospital.people) {
        if (!person.isPatient() || person.room || !person.isAtLarge() || person.doing == Doing::to_exit)
            continue;
        const Patient& other = hospital.patient(person.id);
        if (other.z != work.room.land || other.rate >= neededCure(hospital, person.id)) continue;
        gainFrom(hospital, person.id, work.gain(), Shown::gains_cure);
        hospital.tell(Effect{person.id, Shown::passes_cure_on, staff.gear_level});
        if (--left == 0) break;
    }
    // The giver's effect is told only when somebody outside did gain.
    if (left < most) hospital.tell(Effect{work.patient.id, Shown::passes_cure_on, staff.gear_level});
}

// The two conditions are separate: at_desk adds the desk to the moment that when names and doesn't
// replace it.
struct Skill {
    StaffSkill skill;
    enum When { before, after } when;
    bool at_desk;
    void (*use)(Hospital&, Work&, const Staff&);
};
constexpr std::array skills = {
    Skill{StaffSkill::demon_drain, Skill::before, true, weaken},
    Skill{StaffSkill::candy_for_two, Skill::before, true, giveCandy},
    Skill{StaffSkill::full_charge, Skill::before, false, cureWhole},
    Skill{StaffSkill::big_hug, Skill::before, false, careFor},
    Skill{StaffSkill::tailwind, Skill::after, false, hurryUp},
    Skill{StaffSkill::same_for_you, Skill::after, false, share},
    Skill{StaffSkill::guardian_light, Skill::after, false, saveFromDeath},
    Skill{StaffSkill::teleport, Skill::after, false, openPortal},
    Skill{StaffSkill::ribbon_blink, Skill::after, true, openPortal},
    Skill{StaffSkill::firefly_glow, Skill::after, true, letGlow},
    Skill{StaffSkill::miracle_brew, Skill::after, false, pourTea},
    Skill{StaffSkill::share_the_cure, Skill::after, false, passOn},
};

// Null for a member whose special has no row here, so callers have to check.
const Skill* skillOf(const Staff& staff) {
    const auto found = std::ranges::find(skills, staff.kind->special(), &Skill::skill);
    return found == skills.end() ? nullptr : &*found;
}

// What is missing, the member gives of its own strength.
void sacrifice(Hospital& hospital, Work& work, const Staff& staff) {
    if (staff.kind->special() != StaffSkill::at_any_price || work.room.type != operating_room || work.reached)
        return;
    // The missing share of the need, taken from max_hp; multiplying first keeps the whole-number
    // division from losing it. With 150 of 200 reached and a max_hp of 100 it costs 25, or 13 in
    // full gear.
    int energy = (work.needed - work.rate) * staff.max_hp / work.needed;
    if (staff.isInFullGear()) energy = (energy + 1) / 2;
    change(hospital, work.member, -energy, 0);
    work.complete();
    hospital.tell(Effect{work.member.id, Shown::sacrifices, staff.gear_level});
}

}  // namespace

void receive(Hospital& hospital, const Work& work) {
    const Staff& staff = hospital.staff(work.member.id);
    const Skill* const skill = skillOf(staff);
    // Skills take a Work they may change, and this one is const. Those used at the desk write to
    // the hospital's patient, so nothing is lost with the copy.
    Work here = work;
    if (skill && skill->at_desk) skill->use(hospital, here, staff);
}

void prepare(Hospital& hospital, Work& work) {
    const Staff& staff = hospital.staff(work.member.id);
    const Skill* const skill = skillOf(staff);
    if (skill && skill->when == Skill::before) skill->use(hospital, work, staff);
}

void assist(Hospital& hospital, Work& work) {
    const Staff& staff = hospital.staff(work.member.id);
    const Skill* const skill = skillOf(staff);
    if (skill && skill->when == Skill::after) skill->use(hospital, work, staff);
    sacrifice(hospital, work, staff);
    // Read last, once the skill and the sacrifice have had their chance to complete the work.
    if (work.gain() > 0) hospital.tell(Effect{work.patient.id, Shown::gains_cure, work.gain()});
}

void treatLine(Hospital& hospital, const Work& work) {
    Staff& staff = hospital.staff(work.member.id);
    // Any heal_until but zero blocks this, as it isn't compared with the clock. In full gear no
    // pause is set here.
    if (staff.kind->special() != StaffSkill::group_beam || work.room.patients_in_line.size() < 3 ||
        staff.heal_until)
        return;
    if (!staff.isInFullGear()) {
        hospital.tell(SkillUsed{work.member.id, StaffSkill::group_beam});
        // The server says so, too, which may take a while.
        staff.heal_until = hospital.now + full_cure_pause;
    }
    // Walks through a copy, as handling a result may change the line. Each patient is therefore
    // looked up again and passed over if no longer waiting at this room.
    for (const Id id : std::vector(work.room.patients_in_line)) {
        Person* const patient = hospital.people.find(id);
        if (!patient || patient->spot != Spot::line || patient->room != work.room.id) continue;
        Work own{*patient, work.member, work.room};
        reckon(hospital, own);
        // The new rate has to be stored before the result is handled.
        hospital.patient(id).rate = own.rate;
        hospital.tell(Effect{id, Shown::treated_in_line, staff.gear_level});
        handleResult(hospital, own);
        feelWork(hospital, own);
    }
}

}  // namespace hospital
