/*
 * Measures what each bonus is worth by living the same minute twice, once without it and once with
 * it. A Bonus changes the conditions, the doctor or the room before the minute starts, and
 * liveWith returns the figures as a Minute. The test then compares one figure of each bonus with
 * the usual one, as a percentage and an amount on top.
 */
#include <gtest/gtest.h>

#include <functional>

#include "data/perks.h"
#include "hospital/sources.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

constexpr int hard_to_cure = 210005;

// A minute of a hospital: a doctor treats a patient and pays a visit to nobody else, a patient waits, one of
// the staff has nothing to do, and one rests.
struct Minute {
    // Times are in whole seconds, except for steps_for_a_tile, which stays in the hospital's own
    // unit of time because a step is so short.
    int cure = 0, fee = 0, seconds_of_care = 0, seconds_of_rest = 0, steps_for_a_tile = 0;
    int mood = 0, warmth = 0, energy = 0, morale = 0, seconds_between_patients = 0;
};

using Bonus = std::function<void(Conditions&, Staff&, Room&)>;

Minute liveWith(const Bonus& bonus) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    hospital.conditions.level = 10;
    const auto halfTired = [&] {
        const Id id = small.hire(Kind::doctor, {});
        // Halfway, so that there is room to rise as well as to fall.
        hospital.staff(id).hp = hospital.staff(id).morale = 50;
        return id;
    };
    const Id office = small.build(100, {31, 50}), lounge = small.build(300, {20, 30});
    const Id doctor = small.hire(Kind::doctor, office), idle = halfTired(), resting = halfTired();
    // Comes after everybody is hired and before anybody is treated, so it holds for the whole
    // minute.
    bonus(hospital.conditions, hospital.staff(doctor), *hospital.rooms.find(office));

    Minute minute;
    const auto spanOf = [&](Id id) {
        const Person& person = *hospital.people.find(id);
        // The span that was planned when the activity began, not the time that has passed, so it
        // is known even if the activity outlasts the minute.
        return static_cast<int>((person.until - person.since) / seconds(1));
    };
    placeInRoom(hospital, resting, lounge);
    const Id waiting = small.patientAt(1, hard_to_cure), treated = small.patientAt(1, hard_to_cure);
    // Held without an end, so this patient stays waiting and mood and warmth change by waiting
    // alone.
    hospital.people.find(waiting)->held = {Hold::act, never};
    comeBack(hospital, treated, office);
    const Person& patient = *hospital.people.find(treated);
    // Goes second by second, because care, rest and steps can only be read while they last. A
    // later value replaces an earlier one.
    for (int second = 0; second < 60; ++second) {
        for (const StepDone& done : only<StepDone>(small.pass(1)))
            minute.cure = done.gain, minute.fee = done.fee;
        if (hospital.people.find(resting)->doing == Doing::resting) minute.seconds_of_rest = spanOf(resting);
        if (patient.doing == Doing::in_care) minute.seconds_of_care = spanOf(treated);
        // Only steps outside of a room count, where walker.floor is not set.
        if (patient.walker.moving && !patient.walker.floor)
            minute.steps_for_a_tile = static_cast<int>(patient.walker.arrives - patient.walker.set_off);
    }
    minute.mood = hospital.patient(waiting).needs.mood;
    minute.warmth = hospital.patient(waiting).needs.warmth;
    minute.energy = hospital.staff(idle).hp;
    minute.morale = hospital.staff(idle).morale;
    // Opened only now, so that no new patients get into the minute that was measured.
    openArrivals(hospital, Hospital::normal);
    small.pass(2);
    minute.seconds_between_patients =
        static_cast<int>(hospital.arrivals[Hospital::normal].period / seconds(1));
    return minute;
}

Bonus running(int number, int strength) {
    // Captures by value, since the Bonus is called long after number and strength are gone.
    return [=](Conditions& now, Staff&, Room&) { now.buffs[number] = strength; };
}

TEST(Bonuses, DoWhatTheyPromise) {
    const struct {
        const char* name;
        Bonus bonus;
        // A pointer to a member lets every row name the figure it is about, so one loop can check
        // them all.
        int Minute::*figure;
        int percent, plus;
    } promises[] = {
        {"double fees", running(perk::fees.booster, 200), &Minute::fee, 200, 0},
        {"better fees", running(perk::fees.activity, 150), &Minute::fee, 150, 0},
        {"speedy tea", running(perk::working_time.booster, 85), &Minute::seconds_of_care, 85, 0},
        {"quick hands", running(perk::working_time.activity, 80), &Minute::seconds_of_care, 80, 0},
        {"pills", running(perk::cure.booster, 120), &Minute::cure, 120, 0},
        {"healing hands", running(perk::more_cure.activity, 20), &Minute::cure, 100, 20},
        {"sweet dreams", running(perk::rest.activity, 150), &Minute::seconds_of_rest, 67, 0},
        {"roller skates", running(perk::walking_time.booster, 80), &Minute::steps_for_a_tile, 80, 0},
        {"fast feet", running(perk::short_steps.activity, 30), &Minute::steps_for_a_tile, 70, 0},
        {"more patients", running(perk::time_between_patients.booster, 80), &Minute::seconds_between_patients,
         80, 0},
        {"laughing gas", running(perk::laughter.booster, 1), &Minute::mood, 100, 3},
        {"happy patients", running(perk::cheer.activity, 2), &Minute::mood, 100, 6},
        {"tea break", running(perk::morale.booster, 2), &Minute::morale, 100, 6},
        {"high spirits", running(perk::energy.activity, 2), &Minute::energy, 100, 6},
        {"plants", [](Conditions& now, Staff&, Room&) { now.plants = 100; }, &Minute::mood, 100, 9},
        {"heaters", [](Conditions& now, Staff&, Room&) { now.heaters = 100; }, &Minute::warmth, 100, 12},
        {"a statue", [](Conditions&, Staff& staff, Room&) { staff.has_statue = true; }, &Minute::cure, 120,
         0},
        {"the union", [](Conditions&, Staff& staff, Room&) { staff.union_bonus = 10; }, &Minute::cure, 110,
         0},
        {"a tool", [](Conditions&, Staff& staff, Room&) { staff.cure_from_equipment = 16; }, &Minute::cure,
         100, 16},
        {"shoes", [](Conditions&, Staff& staff, Room&) { staff.speed_from_equipment = 2000; },
         &Minute::seconds_of_care, 80, 0},
        {"a better room", [](Conditions&, Staff&, Room& room) { room.level = 10; }, &Minute::cure, 100, 77},
        {"its income", [](Conditions&, Staff&, Room& room) { room.level = 10; }, &Minute::fee, 100, 138},
    };
    const Minute usual = liveWith([](Conditions&, Staff&, Room&) {});
    // Half as much rest again per second makes the rest 100 / 150 as long, hence 67 in that row;
    // steps shortened by 30 leave 70. The tolerance of 1 is for figures cut to whole numbers: 85
    // percent of 50 is 42.5, and both 42 and 43 pass.
    for (const auto& [name, bonus, figure, percent, plus] : promises)
        EXPECT_NEAR(liveWith(bonus).*figure, usual.*figure * percent / 100. + plus, 1.) << name;
}

}  // namespace
