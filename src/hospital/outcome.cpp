/*
 * Turns the end of a patient's countdown into a result. finishCare deals with the toilet and
 * intensive care on their own, and otherwise ties patient, first member and room together in a
 * Work, which the desk or treat fills in. handleResult reads that Work to bill the step and to
 * send the patient on, home or to its death. feelWork then takes energy from the member and
 * changes the patient's mood. The order counts: the step number p1 goes into the bill before it
 * moves on.
 */
#include "hospital/outcome.h"

#include <algorithm>

#include "data/care_rules.h"
#include "data/crowd.h"
#include "data/rooms.h"
#include "data/stages.h"
#include "hospital/affixes.h"
#include "hospital/care.h"
#include "hospital/departures.h"
#include "hospital/diseases.h"
#include "hospital/intensive_care.h"
#include "hospital/needs.h"
#include "hospital/places.h"
#include "hospital/rewards.h"
#include "hospital/rooms.h"
#include "hospital/special_staff.h"

namespace hospital {

namespace {

constexpr int done_with = 9;

// Morale changes by success and failure, but it never breaks anybody. Officers know their worth.
void encourage(Hospital& hospital, const Person& member, Cause cause) {
    const Staff& staff = hospital.staff(member.id);
    const int morale = changesBy(cause)[0];
    // A loss that would bring morale to 0 or below is dropped whole, not cut short: at morale 4, a
    // loss of 5 leaves 4.
    if (!staff.kind->isOfficer() && staff.morale + morale > 0) change(hospital, member, 0, morale);
}

// Has to run while p1 still names the step that has just ended, because the report carries it.
// Both goOn and handleResult change it afterwards.
void settle(Hospital& hospital, const Work& work, bool is_treatment) {
    Patient& record = hospital.patient(work.patient.id);
    const bool cured = is_treatment && work.reached;
    const CareStep care = careOf(hospital, work.patient, work.room);
    const Conditions& now = hospital.conditions;
    const auto usual = fee(care, hospital.staff(work.member.id).member(), cured, now.rate(perk::fees));
    const double share = feesAt(now.counted_flow, now.level);
    // A failed treatment costs nothing, but a diagnosis is paid for even if it hasn't reached its
    // goal. The fee is cut down to whole coins: half of 25 is 12.
    const StepDone done{
        .who = work.patient.id,
        .staff = work.member.id,
        .room = work.room.id,
        .m = record.m,
        .event = record.event,
        .p1 = work.room.type == desk_room ? 0 : record.p1,
        .success = work.reached,
        .gain = work.gain(),
        .fee = is_treatment && !work.reached ? 0 : static_cast<int>(share * static_cast<double>(usual)),
        .cured = cured,
        .failed = is_treatment && !work.reached};
    record.rooms_done.push_back(work.room.type);
    record.cost += done.fee;
    record.was_at_desk = true;
    hospital.tell(done);
    const Staff& staff = hospital.staff(work.member.id);
    if (record.event == Event::tournament && !done.failed &&
        staff.kind->special() == StaffSkill::white_coat && !staff.isInFullGear())
        hospital.tell(SkillUsed{work.member.id, staff.kind->special()});
}

// Some come out of a diagnosis and know nothing of it: the same step once more.
bool forgets(Hospital& hospital, const Work& work) {
    Patient& record = hospital.patient(work.patient.id);
    if (record.m != forgetful || !hospital.chance.happens(30)) return false;
    // That the optional holds a value at all, even 0, is the mark. On the next try reckon sees it,
    // leaves the cure value alone and clears it.
    record.forgotten = 0;
    hospital.tell(Effect{work.patient.id, Shown::forgets});
    return true;
}

// On to the next room, or to the gate while there is none.
void goOn(Hospital& hospital, const Work& work) {
    Patient& record = hospital.patient(work.patient.id);
    // The condition below does work of its own, so its order counts. At the desk p1 stays as it
    // is. A patient that forgets stops before ++p1 and so repeats its step. For the others p1 goes
    // up by one, and if no room belongs to the new step, treatment follows: after step 3 comes 4,
    // or 8 if step 4 has no room.
    if (work.reached) {
        record.p1 = treatment_step;
    } else if (work.room.type != desk_room && !forgets(hospital, work) &&
               getTargetRoom(record.m, ++record.p1) == 0) {
        record.p1 = treatment_step;
    }
    // Tasks are what somebody does once it is out of a room, so this one is put down before the
    // patient is taken out.
    work.patient.tasks.push_back(
        {getNextRoom(hospital, work.patient) ? Task::What::next_room : Task::What::gate});
    removeFromRoom(hospital, work.patient);
}

void leaveWork(Hospital& hospital, Person& member) {
    // An important patient with pneumonia leads here twice, hence the look at whether the member
    // is still inside.
    if (member.spot == Spot::inside) removeFromRoom(hospital, member, Leaves::alone);
}

// Who fails some patients has to bear the consequences.
void sufferFor(Hospital& hospital, const Work& work, int disease) {
    // This holds even if the patient died. The diseases below count only for survivors, as fail
    // passes 0 for the dead.
    if (work.patient.model == important_patient) {
        hospital.tell(Effect{work.patient.id, Shown::sacks_doctor});
        hospital.tell(Effect{work.member.id, Shown::suspended});
        hospital.staff(work.member.id).no_work_until = hospital.now + seconds(120);
        leaveWork(hospital, work.member);
    }
    if (disease == pneumonia) {
        shutRoom(hospital, work.room.id, Room::Shut::infected, 60);
        leaveWork(hospital, work.member);
    } else if (disease == mummy) {
        // Room and member are tied up for the same 60 seconds. The member is held here, not sent
        // out of the room.
        shutRoom(hospital, work.room.id, Room::Shut::coffin, coffin_seconds);
        work.member.held = {Hold::coffin, hospital.now + seconds(coffin_seconds)};
        hospital.tell(Effect{work.member.id, Shown::in_coffin});
        hospital.tell(Notice{Notice::in_coffin});
    }
}

void fail(Hospital& hospital, const Work& work) {
    Patient& record = hospital.patient(work.patient.id);
    const auto* const disease = DiseaseRow::get(record.m);
    // A disease without a row kills nobody, and not_dead spares the patient even where the row
    // says that it kills.
    const bool dies = disease && disease->kills == 1 && !record.not_dead;
    encourage(hospital, work.member, Cause::failure);
    // getOutPatient is told the ending only, so the reason has to be on the record by then.
    record.log_data = dies ? LeaveReason::deadly_cure : LeaveReason::failed_cure;
    getOutPatient(hospital, work.patient.id, dies ? dead : untreated);
    sufferFor(hospital, work, dies ? 0 : record.m);
}

// What the member makes of the patient, when it is known how much that needs.
CureProgress progressOf(Hospital& hospital, const Work& work, const CareStep& care) {
    const Conditions& now = hospital.conditions;
    const Staff& staff = hospital.staff(work.member.id);
    const int resistance = getTraitValue(hospital.patient(work.patient.id), Affix::resistance);
    // The bonus stops at 50 points, so 70 count as 50. A patient without resistance is reckoned
    // with 100, not with 0.
    return calculateRate(care, staff.member(),
                         {.rate = work.before,
                          .needed = work.needed,
                          .from_equipment = staff.cure_from_equipment,
                          .bonus = std::min(now.points(perk::more_cure), 50),
                          .resistance = Rate(resistance ? resistance : 100),
                          .is_miracle = work.miracle,
                          .buffs = now.rate(perk::cure)});
}

void treat(Hospital& hospital, Work& work) {
    // reckon sets the Work's values anew from the record, so whatever assist makes of them has to
    // come later. The record keeps its old cure value until both are through.
    prepare(hospital, work);
    reckon(hospital, work);
    assist(hospital, work);
    Patient& record = hospital.patient(work.patient.id);
    record.rate = work.rate;
    // Where a patient is doubled, the line gets nothing.
    const bool is_cloned = work.room.type == clone_room && record.p1 >= treatment_step && work.reached;
    // All three conditions must hold: a treatment that fails in the clone room still reaches the
    // line.
    if (!is_cloned) treatLine(hospital, work);
}

int charmOn(const Staff& staff, int patient_kind) {
    const auto* const kind = PatientRow::get(patient_kind);
    const int own = staff.kind->mood;
    const bool charms =
        kind && ((staff.kind->special() == StaffSkill::winning_smile && kind->sex_identify == 0) ||
                 (staff.kind->special() == StaffSkill::rosy_charm && kind->sex_identify == 1));
    if (!charms) return staff.charm;
    // staff.charm already contains the member's own share, so that is taken out and put back one
    // and a half times, rounded up, or three times in full gear. With 5 of its own and 8 in all,
    // this gives 8 + 8 - 5 = 11, or 15 + 8 - 5 = 18.
    return (3 * own * (staff.isInFullGear() ? 2 : 1) + 1) / 2 + staff.charm - own;
}

void relieve(Hospital& hospital, Person& patient) {
    Patient& relieved = hospital.patient(patient.id);
    relieved.needs_toilet = false;
    relieved.toilet_at = hospital.now + seconds(toiletPause(hospital.conditions.level));
    removeFromRoom(hospital, patient);
}

}  // namespace

void finishCare(Hospital& hospital, Person& patient) {
    Room* const room = hospital.rooms.find(patient.room);
    if (!room) {
        patient.doing = Doing::free;
        return;
    }
    if (room->type == toilet_room) return relieve(hospital, patient);
    if (room->type == care_room) return patientOverFromIcu(hospital, patient);
    Person* const member = room->memberIds.empty() ? nullptr : hospital.people.find(room->memberIds.front());
    // With nobody there to do the work, it is called off before any fee or cure value is counted.
    if (!member) return cancelWork(hospital, *room);

    const int rate = hospital.patient(patient.id).rate;
    // Both values start out equal, so the gain is 0 until something raises the rate.
    Work work{patient, *member, *room, rate, rate};
    if (room->type == desk_room) {
        receive(hospital, work);
    } else {
        treat(hospital, work);
    }
    handleResult(hospital, work);
    feelWork(hospital, work);
}

void reckon(Hospital& hospital, Work& work) {
    Patient& record = hospital.patient(work.patient.id);
    // Set before the early return below, so that a forgotten step has a gain of 0.
    work.before = work.rate = record.rate;
    work.needed = neededCure(hospital, work.patient.id);
    // Nothing comes of a step that was forgotten.
    if (record.forgotten) return record.forgotten.reset();

    const CareStep care = careOf(hospital, work.patient, work.room);
    const bool is_treatment = care.step >= treatment_step;
    // work.needed has been read already, so this step is still measured by the need from before
    // the complication.
    if (!is_treatment) needMoreCure(hospital, work.patient, Affix::complication);
    const int chance = miracleChance(hospital.staff(work.member.id).member());
    work.miracle = chance && hospital.chance.happens(chance);
    if (work.miracle) hospital.tell(Effect{work.patient.id, Shown::miracle});

    if (is_treatment && getTraitValue(record, Affix::resistance))
        showAffix(hospital, work.patient, Affix::resistance);
    const CureProgress progress = progressOf(hospital, work, care);
    // A bad result can't take away what the patient has: the cure value stays at least where it
    // was.
    work.rate = std::max(progress.rate, work.before);
    // A diagnosis has to be complete. A treatment that falls short may still succeed by a throw
    // from 1 to 100, which is made only in that case.
    work.reached =
        progress.isComplete() || (is_treatment && progress.succeeds(hospital.chance.between(1, 100)));
}

void handleResult(Hospital& hospital, const Work& work) {
    Patient& record = hospital.patient(work.patient.id);
    // Has to be known before p1 becomes done_with, which is 9 and would pass for a treatment as
    // well.
    const bool is_treatment = work.room.type != desk_room && record.p1 >= treatment_step;
    settle(hospital, work, is_treatment);
    if (!is_treatment) return goOn(hospital, work);
    record.p1 = done_with;
    if (!work.reached) return fail(hospital, work);
    record.cured = true;
    reward(hospital, work);
    getOutPatient(hospital, work.patient.id, cured);
    encourage(hospital, work.member, Cause::cure);
}

void feelWork(Hospital& hospital, const Work& work) {
    const Staff& staff = hospital.staff(work.member.id);
    Patient& patient = hospital.patient(work.patient.id);
    const bool at_home_here = staff.kind->special() == StaffSkill::night_nurse && staff.isInFullGear();
    // A night nurse in full gear is spared only this in the ward. The extra effort for rare or
    // clumsy patients below still counts, unless no work wears the member out.
    if (!at_home_here || work.room.type != ward) tire(hospital, work.member);
    int effort = getTraitValue(patient, Affix::rare);
    if (patient.m == clumsy) effort += hardshipsIn(hospital.conditions.stage).clumsy_tire;
    if (effort && !isTireless(staff)) change(hospital, work.member, -effort, 0);

    int charm = charmOn(staff, work.patient.model);
    if (charm != staff.charm) hospital.tell(Effect{work.patient.id, Shown::charmed});
    // Only bad charm is doubled: -3 becomes -6, while 3 stays 3. At a mood of 4, those -6 then end
    // at 0.
    if (charm < 0 && patient.m == touchy) charm *= 2;
    patient.needs.mood = std::clamp(patient.needs.mood + charm, 0, 100);
}

}  // namespace hospital
