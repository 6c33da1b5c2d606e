/*
 * Checks what visitors need from a hospital: whom they may rob, where they appear, what lies
 * nearest to them and how they claim litter. Holds and reservations are marks in the hospital's
 * own state, so the tests set one and then see that patients, cleaners or a second claim respect
 * it. Time runs through SmallHospital::pass wherever somebody would otherwise have walked on.
 */
#include "hospital/visitors.h"

#include <gtest/gtest.h>

#include "data/map/ways.h"
#include "hospital/lines.h"
#include "hospital/litter.h"
#include "hospital/ways.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

TEST(Visitors, RobWhoStandsAbout) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    const Id desk = small.build(99, {20, 30});
    const Id idle = small.patientAt(1, 200001), waits = small.patientAt(1, 200001);
    // Standing in a line ends being idle, so only the other patient is left to rob.
    lineUp(hospital, *hospital.people.find(waits), *hospital.rooms.find(desk));
    EXPECT_EQ(idlePatients(hospital), std::vector{idle});

    EXPECT_TRUE(hold(hospital, idle, Hold::thief));
    EXPECT_FALSE(hold(hospital, idle, Hold::death)) << "somebody else has it";
    const Tile tile = hospital.people.find(idle)->walker.tile;
    small.pass(20);
    EXPECT_EQ(hospital.people.find(idle)->walker.tile, tile);
    // A release works only with the reason that holds the patient. With another one it does
    // nothing, so nobody can free a patient whom somebody else has.
    release(hospital, idle, Hold::death);
    EXPECT_TRUE(hospital.people.find(idle)->isHeld());
    release(hospital, idle, Hold::thief);
    EXPECT_FALSE(hospital.people.find(idle)->isHeld());

    int& mood = hospital.patient(idle).needs.mood;
    mood = 20;
    rob(hospital, idle);
    // A robbery takes 15 of the mood. The second would lead from 5 to -10, but the mood stops at
    // 0.
    EXPECT_EQ(mood, 5);
    rob(hospital, idle);
    EXPECT_EQ(mood, 0);
}

TEST(Visitors, AppearWhereNoRoomHidesThem) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    EXPECT_EQ(besideTheLines(hospital), hospital.gate);
    // Lines up one patient at a desk and returns the tile where it stands after 30 seconds, when
    // it has reached its place.
    const auto waitAt = [&](Id desk) {
        const Id patient = small.patientAt(1, 200001);
        lineUp(hospital, *hospital.people.find(patient), *hospital.rooms.find(desk));
        small.pass(30);
        return hospital.people.find(patient)->walker.tile;
    };
    const Tile behind = waitAt(small.build(200, {20, 30}, Side::left));
    EXPECT_EQ(besideTheLines(hospital), behind) << "nobody waits anywhere else";
    // The first patient still waits at the other room, so this shows a choice between two lines:
    // the new one is preferred.
    const Tile before = waitAt(small.build(99, {40, 30}));
    EXPECT_EQ(besideTheLines(hospital), before);
}

TEST(Visitors, FindTheNearestWithinTheirReach) {
    SmallHospital small;
    small.unlock(Land{91});
    Hospital& hospital = small.hospital;
    const Tile here = hospital.gate, near = here + Tile{0, -4}, far = here + Tile{0, -9};
    ASSERT_EQ(lengthTo(hospital, here, far), 9);
    // Gives the place of the nearest tile in the list, or -1 if none is within reach.
    const auto find = [&](std::vector<Tile> wanted, std::size_t most) {
        const auto nearest = nearestOf(hospital, here, wanted, most);
        return nearest ? static_cast<int>(nearest->which) : -1;
    };
    EXPECT_EQ(find({far, near}, 100), 1);
    // The own tile counts too, at distance 0.
    EXPECT_EQ(find({far, here}, 100), 1);
    // The way is 9 long, one more than allowed.
    EXPECT_EQ(find({far}, 8), -1);
    const Tile over_there = gateOf(hospital.walkways, Land{91}).front();
    EXPECT_EQ(find({over_there}, 200), 0) << "in another land";
    // Both are within 200, and the one in the own land is nearer.
    EXPECT_EQ(find({over_there, far}, 200), 1);
    EXPECT_EQ(find({}, 100), -1);
}

TEST(Visitors, ReserveLitterThatCleanersLeaveAlone) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    const Id litter = placeLitter(hospital, 1, hospital.gate + Tile{0, -4}, Land::home);
    // Reserved before there is a cleaner, so that none can have chosen it already.
    reserve(hospital, litter);
    const Id cleaner = small.hire(Kind::cleaner, {});
    small.pass(30);
    EXPECT_NE(hospital.people.find(cleaner)->target, litter);
    take(hospital, litter);
    EXPECT_EQ(only<LitterTaken>(hospital.happenings).front().litter, litter);
    // Taking leaves the litter in the hospital. Even with the reservation removed by hand it has
    // to count as claimed.
    hospital.litter.find(litter)->reserved = false;
    EXPECT_TRUE(isClaimed(hospital, *hospital.litter.find(litter)));
}

}  // namespace
