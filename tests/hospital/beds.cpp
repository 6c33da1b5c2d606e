/*
 * Follows staff to a bed in the dormitory and back, through goToBed for those who walk and layDown
 * for those who are put there. Each test gives the order, lets time pass in the small hospital and
 * then looks at what the person is doing. A bed is taken from the moment somebody sets off for it
 * until getUp.
 */
#include "hospital/beds.h"

#include <gtest/gtest.h>

#include "hospital/hand.h"
#include "hospital/hazards.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

TEST(Beds, StaffWalksToBedSleepsAndComesHome) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50});
    const Id nurse = small.hire(Kind::nurse, {}), busy = small.hire(Kind::nurse, desk);
    Hospital& all = small.hospital;
    all.conditions.own = false;  // nobody finds it something else to do
    const Bed bed{2, 3};
    EXPECT_FALSE(goToBed(all, busy, bed)) << "first it has to leave its room";
    ASSERT_TRUE(goToBed(all, nurse, bed));
    EXPECT_TRUE(isTaken(all, bed)) << "from the first step";
    EXPECT_FALSE(startDrag(all, nurse));

    const auto to_bed = only<InBed>(small.pass(120));
    ASSERT_EQ(to_bed.size(), 1u);
    EXPECT_TRUE(to_bed[0].begins && to_bed[0].bed == bed);
    EXPECT_EQ(all.people.find(nurse)->doing, Doing::in_bed);

    getUp(all, nurse);
    // The bed is free at once, while the nurse is still on the way home.
    EXPECT_FALSE(isTaken(all, bed));
    EXPECT_EQ(all.people.find(nurse)->doing, Doing::from_bed);
    small.pass(120);
    EXPECT_EQ(all.people.find(nurse)->doing, Doing::free);
    EXPECT_EQ(all.ground.getLandID(all.people.find(nurse)->walker.tile), Land::home);
}

TEST(Beds, WhoIsDroppedOnTheDormitoryLiesThereAtOnce) {
    SmallHospital small;
    const Id doctor = small.hire(Kind::doctor, {});
    ASSERT_TRUE(startDrag(small.hospital, doctor));
    layDown(small.hospital, doctor, {1, 1});
    // Time has to pass before looking, to show that the person stays in bed and is not sent
    // elsewhere.
    small.pass(20);
    EXPECT_EQ(small.hospital.people.find(doctor)->doing, Doing::in_bed) << "nobody forgets it there";
    EXPECT_TRUE(isTaken(small.hospital, {1, 1}));
}

TEST(Beds, WhoThePlayerHoldsOverARoomWalksToBed) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50}), nurse = small.hire(Kind::nurse, desk);
    small.pass(2);
    ASSERT_TRUE(startDrag(small.hospital, nurse));
    // This nurse belongs to a room too, but the player has already lifted her out of it, so she
    // may go.
    ASSERT_TRUE(goToBed(small.hospital, nurse, {1, 1}));
    small.pass(120);
    EXPECT_EQ(small.hospital.people.find(nurse)->doing, Doing::in_bed);
}

TEST(Beds, WhoWasInTheAirGetsUpAndWorksAgain) {
    SmallHospital small;
    const Id cleaner = small.hireFace(5004, {});
    // The reference is used until the end, so it relies on the person staying at the same address
    // while time passes.
    const Person& person = *small.hospital.people.find(cleaner);
    placeHazard(small.hospital, Hazard::Kind::cloud, {31, 40});
    while (person.doing != Doing::flying) small.pass(1);
    layDown(small.hospital, cleaner, {1, 1});
    small.pass(2);
    // Flying was cut short by the bed. Getting up must not bring it back, nor leave a hold on the
    // cleaner.
    getUp(small.hospital, cleaner);
    small.pass(60);
    EXPECT_EQ(person.doing, Doing::free);
    EXPECT_FALSE(person.isHeld());
}

}  // namespace
