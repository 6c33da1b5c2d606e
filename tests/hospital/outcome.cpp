/*
 * Checks what finishing a step of treatment does to the patient, the line and the hospital's
 * supplies. Pharmacy::treat skips the way into the room: it sets a patient down as if in care and
 * ends the step at once. Tests therefore prepare the patient's rate or the line beforehand, and
 * afterwards read the happenings or the patient that treat returns.
 */
#include <gtest/gtest.h>

#include "hospital/care.h"
#include "hospital/outcome.h"
#include "hospital/ways.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

constexpr int cold = 200001, vampire = 301200;

// A pharmacy with somebody special in it, who ends one step for a patient.
struct Pharmacy : SmallHospital {
    Id room, member;

    // A doctor's face has a doctor's room.
    explicit Pharmacy(int face = 0, int gear = 0) : room(build(face / 1000 == 3 ? 100 : 200, {36, 30})) {
        member = face ? hireFace(face, room) : hire(Kind::nurse, room);
        hospital.staff(member).gear_level = gear;
        hospital.conditions.level = 10;
    }
    Patient& treat(Id patient) {
        Person& person = *hospital.people.find(patient);
        person.room = room;
        person.spot = Spot::inside;
        person.doing = Doing::in_care;
        putDown(person, room, hospital.rooms.find(room)->inside);
        // Person and room have to agree before the step ends: the person names the room, and the
        // room lists the person.
        hospital.rooms.find(room)->patientIds.push_back(patient);
        finishCare(hospital, person);
        return hospital.patient(patient);
    }
};

TEST(Outcome, CuresLeaveCardsAndThanksButNotWithoutEnd) {
    Pharmacy pharmacy;
    for (int patient = 0; patient < 300; ++patient) {
        const Id id = pharmacy.patientAt(8, cold);
        pharmacy.hospital.patient(id).rate = neededCure(pharmacy.hospital, id);
        pharmacy.treat(id);
    }
    EXPECT_EQ(only<Drop>(pharmacy.hospital.happenings).size(), 16u);
    EXPECT_EQ(only<Praise>(pharmacy.hospital.happenings).size(), 5u);
}

TEST(Outcome, ACuredVampireBitesTheFirstInLine) {
    Pharmacy pharmacy;
    const Id victim = pharmacy.patientAt(8, cold);
    for (int second = 0; second < 60 && pharmacy.hospital.people.find(victim)->spot != Spot::line; ++second) {
        pharmacy.hospital.rooms.find(pharmacy.room)->patientIds = {victim};  // the only place is taken
        pharmacy.pass(1);
    }
    // The victim's own id kept the place taken although it stood outside. That entry has to go
    // before the next patient is treated here.
    pharmacy.hospital.rooms.find(pharmacy.room)->patientIds.clear();
    ASSERT_EQ(pharmacy.hospital.people.find(victim)->spot, Spot::line);
    const Id hungry = pharmacy.patientAt(8, cold, vampire);
    pharmacy.hospital.patient(hungry).rate = 10000;
    pharmacy.treat(hungry);
    EXPECT_EQ(pharmacy.hospital.people.find(victim)->model, vampire);
    EXPECT_EQ(neededRoom(pharmacy.hospital.patient(victim)), 99);
}

TEST(Outcome, WhoIsCuredInATeleporterIsGoneAtOnce) {
    Pharmacy pharmacy;
    pharmacy.hospital.rooms.find(pharmacy.room)->type = 208;
    const Id patient = pharmacy.patientAt(8, cold);
    pharmacy.hospital.patient(patient).rate = 10000;
    // Asked at once, as the patient that treat returns is gone three seconds later.
    EXPECT_TRUE(pharmacy.treat(patient).cured);
    pharmacy.pass(3);
    EXPECT_FALSE(pharmacy.hospital.people.find(patient));
    EXPECT_TRUE(pharmacy.hospital.rooms.find(pharmacy.room)->patientIds.empty());
}

// Also while the server is silent.
TEST(Outcome, WhoHasTreatedALineRecoversBeforeTheNext) {
    Pharmacy pharmacy(3033);
    // The line is written directly and emptied again, so that each call offers three people and
    // none of them is left for the next. Happenings are cleared first, so only this treatment
    // counts.
    const auto treatsLine = [&] {
        std::vector<Id>& line = pharmacy.hospital.rooms.find(pharmacy.room)->patients_in_line;
        line = {pharmacy.patientAt(8, cold), pharmacy.patientAt(8, cold), pharmacy.patientAt(8, cold)};
        pharmacy.hospital.happenings.clear();
        pharmacy.treat(pharmacy.patientAt(8, cold));
        line.clear();
        return !only<SkillUsed>(pharmacy.hospital.happenings).empty();
    };
    EXPECT_TRUE(treatsLine());
    EXPECT_FALSE(treatsLine());
    pharmacy.pass(181);
    EXPECT_TRUE(treatsLine());
}

TEST(Outcome, SpecialStaffDoesWhatOnlyItCan) {
    const struct {
        int face, gear, step;
        bool (*holds)(const Patient&);
    } cases[] = {
        {3038, 0, 8, [](const Patient& one) { return one.needs_less == 1; }},
        {3038, 10, 8, [](const Patient& one) { return one.needs_less == 2; }},
        {3042, 0, 8, [](const Patient& one) { return one.cured; }},
        {3011, 10, 1, [](const Patient& one) { return one.portal == Patient::Portal::blue; }},
        {4024, 0, 1, [](const Patient& one) { return one.glow > 0; }},
    };
    for (const auto& [face, gear, step, holds] : cases) {
        Pharmacy pharmacy(face, gear);
        pharmacy.hospital.staff(pharmacy.member).charged_at = 0;
        const Id patient = pharmacy.patientAt(step, 204007);
        // The reference is read ten seconds later, so the patient must still be there by then,
        // even a cured one.
        const Patient& treated = pharmacy.treat(patient);
        pharmacy.pass(10);
        EXPECT_TRUE(holds(treated)) << face << " with gear " << gear;
    }
}

TEST(Outcome, ARevivalIsSpentOnlyOnWhoWouldNotBeCured) {
    constexpr int guardian = 4018, patients = 100;
    Pharmacy pharmacy(guardian, 10);
    // As many as there are patients, and each is treated once, so they can't run out before the
    // end.
    pharmacy.hospital.death_protections = patients;
    for (int number = 0; number < patients; ++number) {
        const Id id = pharmacy.patientAt(8, 204007);
        // Nearly nine of ten are.
        pharmacy.hospital.patient(id).rate = neededCure(pharmacy.hospital, id) * 7 / 10;
        pharmacy.treat(id);
    }
    for (const auto& step : only<StepDone>(pharmacy.hospital.happenings)) EXPECT_TRUE(step.cured);
    const int spent = patients - pharmacy.hospital.death_protections;
    // With nearly nine of ten cured anyway, a little over ten are to be expected; 100 would mean
    // that one is spent on everybody.
    EXPECT_GT(spent, 0);
    EXPECT_LT(spent, 30);
}

}  // namespace
