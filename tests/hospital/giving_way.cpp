/*
 * The ground changes under people, litter and fires, or somebody stands where they shouldn't, and
 * it is checked how each of them gives way. People walk around or off it, litter is moved and a
 * fire goes out. The tests put things down first and cover the tiles afterwards, then step the
 * hospital and look at where everything is.
 */
#include "hospital/giving_way.h"

#include <gtest/gtest.h>

#include "hospital/hazards.h"
#include "hospital/litter.h"
#include "hospital/ways.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

constexpr int cold = 200001;

TEST(GivingWay, NobodyWalksThroughARoomThatComesDownBeforeThem) {
    SmallHospital small;
    const Tile aim{31, 30};
    Person& person = *small.hospital.people.find(small.patientAt(1, cold));
    person.doing = Doing::leaving;  // nothing else comes to its mind
    setOut(small.hospital, person, *wayTo(small.hospital, person.walker.tile, aim + Tile{0, -8}));
    // The way was asked for up to eight tiles beyond the aim and now loses its last eight steps,
    // so it ends at {31, 30}. The person leaves the hospital there.
    person.walker.way.resize(person.walker.way.size() - 8);
    // The id is kept because the person may be gone after any step, and the reference with them.
    const Id who = person.id;
    small.pass(2);
    // It covers columns 26 to 35 and rows 44 to 53, right across column 31 on which the aim lies.
    const TileRect room{{26, 44}, {10, 10}};
    small.cover(room, TileType::room);
    Tile last = person.walker.tile;
    while (small.hospital.people.find(who)) {
        small.hospital.step();
        // It has to be looked up again before the tile is read, and the last tile that was seen is
        // the one compared with the aim.
        if (!small.hospital.people.find(who)) break;
        last = person.walker.tile;
        ASSERT_FALSE(room.contains(last));
        // Somebody who got stuck would never leave, and the loop would never end without this.
        ASSERT_LT(small.hospital.now, seconds(60));
    }
    EXPECT_EQ(last, aim);
}

TEST(GivingWay, WhateverIsOnTheGroundMakesRoom) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    const TileRect room{{26, 44}, {10, 10}};
    const Id patient = small.patientAt(1, cold), litter = placeLitter(hospital, 1, {30, 50}, Land::home);
    Person& person = *hospital.people.find(patient);
    // Person, litter and fire all lie within the columns 26 to 35 and rows 44 to 53 that are
    // covered below.
    putDown(person, {}, {31, 48});
    placeHazard(hospital, Hazard::Kind::fire, {28, 47});
    // Putting things down may be told as well, and only what the new room causes is to be counted.
    hospital.happenings.clear();
    small.cover(room, TileType::room);
    hospital.step();
    EXPECT_FALSE(room.contains(person.walker.tile));
    EXPECT_FALSE(room.contains(hospital.litter.find(litter)->tile));
    EXPECT_EQ(only<LitterMoved>(hospital.happenings).size(), 1u);
    EXPECT_TRUE(hospital.hazards.empty()) << "nothing burns under a floor";
}

TEST(GivingWay, NoCleanerJumpsBetweenFlowerpots) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    const Tile gap = hospital.gate + Tile{6, 0};
    small.cover({gap - Tile{1, 1}, {3, 3}}, TileType::device);
    // The middle of the block is set again after the block itself. It holds the litter and has
    // devices on all eight sides, so no way leads in.
    small.cover({gap, {1, 1}}, TileType::litter);
    const Id litter = placeLitter(hospital, 1, gap, Land::home), cleaner = small.hire(Kind::cleaner, {});
    const auto taken = only<LitterTaken>(small.pass(8));
    ASSERT_EQ(taken.size(), 1u);
    EXPECT_EQ(taken.front().litter, litter);
    // The litter has to be taken from outside, without the cleaner standing in the gap.
    EXPECT_NE(hospital.people.find(cleaner)->walker.tile, gap);
}

// A room closes while somebody walks there from another land.
TEST(GivingWay, NobodyJumpsOffTheStreetBetweenTwoLands) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    Person& doctor = *hospital.people.find(small.hire(Kind::doctor, {}));
    Tile street = hospital.gate;
    while (hospital.ground.getLandID(street) != Land::none) street = street + Tile{0, 1};
    street = street + Tile{0, 4};
    putDown(doctor, {}, street);
    addAi2Member(hospital, doctor, hospital.gate + Tile{0, -20});
    // No time has passed, so the doctor must still stand in the street and have a way to walk,
    // instead of being set down at the other end.
    EXPECT_EQ(doctor.walker.tile, street);
    EXPECT_TRUE(doctor.walker.hasWay());
}

TEST(GivingWay, NobodyStaysOnGroundThatIsntOpenYet) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    Tile outside = hospital.gate;
    while (!hospital.ground.isLandLocked(outside)) outside = outside + Tile{0, -1};
    Person& doctor = *hospital.people.find(small.hire(Kind::doctor, {}));
    putDown(doctor, {}, outside);
    small.pass(10);
    EXPECT_FALSE(hospital.ground.isLandLocked(doctor.walker.tile));
}

}  // namespace
