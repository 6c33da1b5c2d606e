/*
 * Patients who need something go to the things that provide it, and it is checked who gets there,
 * who is served and what they pay. A test places a thing picked by its use, sets a patient's need
 * for a drink to 10 and waits for Served to be told. Where ways matter, the ground is changed with
 * small.cover as well, because placing a thing and blocking its tiles are separate steps here.
 */
#include <gtest/gtest.h>

#include "hospital/devices.h"
#include "hospital/lines.h"
#include "hospital/ways.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

constexpr int cold = 200001, seats = 3, drinks = 4;

// The first of the shop's things that does this for people.
int thingFor(int use) {
    // The row is read without a check, so the use has to be one that the table has in type_two.
    const auto things = DeviceRow::all();
    return std::ranges::find(things, use, &DeviceRow::type_two)->id;
}

TEST(Devices, WhoSitsGetsUpForADrinkAndPaysForIt) {
    for (const bool in_tournament : {false, true}) {
        SmallHospital small;
        small.hospital.conditions.tournament = in_tournament;
        const Tile gate = small.hospital.gate;
        const Id seat = placeDevice(small.hospital, thingFor(seats), {gate + Tile{2, 0}, {1, 1}});
        placeDevice(small.hospital, thingFor(drinks), {gate - Tile{3, 0}, {1, 1}});
        const Id patient = small.patientAt(1, cold);
        Person& person = *small.hospital.people.find(patient);
        // It is seated by hand, so both sides have to be set: the person's target names the seat
        // and the seat's user names the person. The end is put far off, at 500, so that only
        // thirst can make it get up.
        person.doing = Doing::at_device;
        person.target = seat;
        small.hospital.devices.find(seat)->user = patient;
        person.until = seconds(500);
        small.pass(5);
        EXPECT_EQ(person.target, seat) << "it isn't thirsty yet";

        small.hospital.patient(patient).needs.drink = 10;
        const auto served = only<Served>(small.pass(20));
        ASSERT_EQ(served.size(), 1u);
        EXPECT_EQ(served.front().fee, in_tournament ? 0 : 5);
        // The seat is free again although the time for sitting isn't over.
        EXPECT_FALSE(small.hospital.devices.find(seat)->user);
    }
}

TEST(Devices, NobodyGoesWhereNoWayLeads) {
    SmallHospital small;
    const Tile tap = small.hospital.gate + Tile{4, 0};
    placeDevice(small.hospital, thingFor(drinks), {tap, {1, 1}});
    small.cover({tap, {1, 1}}, TileType::device);
    // The fence is the ring of 16 tiles between the 5 by 5 and the 3 by 3 square. One tile of
    // floor stays open around the tap, so it is the ring alone that cuts it off.
    const TileRect fence{tap - Tile{2, 2}, {5, 5}}, inside{tap - Tile{1, 1}, {3, 3}};
    for (const bool is_closed : {true, false}) {
        for (const Tile tile : fence) {
            if (!inside.contains(tile))
                small.cover({tile, {1, 1}}, is_closed ? TileType::device : TileType::floor);
        }
        // Each round brings a new patient while the first may still be around and thirsty, so only
        // whether anybody was served is compared, not how many.
        small.hospital.patient(small.patientAt(1, cold)).needs.drink = 10;
        EXPECT_EQ(only<Served>(small.pass(20)).empty(), is_closed);
    }
}

// A room comes down around it while somebody is on the way.
TEST(Devices, ServeNobodyFromAfar) {
    SmallHospital small;
    const Tile tap = small.hospital.gate + Tile{12, 0};
    placeDevice(small.hospital, thingFor(drinks), {tap, {1, 1}});
    small.cover({tap, {1, 1}}, TileType::device);
    const Id patient = small.patientAt(1, cold);
    small.hospital.patient(patient).needs.drink = 10;
    const Person& person = *small.hospital.people.find(patient);
    while (person.doing != Doing::to_device && small.hospital.now < seconds(10)) small.hospital.step();
    ASSERT_EQ(person.doing, Doing::to_device);
    // The 9 by 9 square reaches four tiles to each side of the tap. The gate is twelve away and
    // stays outside it.
    small.cover({tap - Tile{4, 4}, {9, 9}}, TileType::room);
    EXPECT_TRUE(only<Served>(small.pass(20)).empty());
    EXPECT_NE(person.doing, Doing::at_device);
}

// Its line leads there.
TEST(Devices, ServeTheNextOneWhereTheNearestIsShutIn) {
    SmallHospital small;
    const Tile tap = small.hospital.gate + Tile{8, 0}, pocket = tap - Tile{0, 4};
    placeDevice(small.hospital, thingFor(drinks), {tap, {1, 1}});
    small.cover({tap, {1, 1}}, TileType::device);
    // The 3 by 3 block is laid first and its middle opened again after it, which leaves a single
    // tile that no way leads out of, four tiles from the tap.
    small.cover({pocket - Tile{1, 1}, {3, 3}}, TileType::device);
    small.cover({pocket, {1, 1}}, TileType::floor);
    const Id shut_in = small.patientAt(1, cold), other = small.patientAt(1, cold);
    for (const Id patient : {shut_in, other}) small.hospital.patient(patient).needs.drink = 10;
    Person& person = *small.hospital.people.find(shut_in);
    lineUp(small.hospital, person, *small.hospital.rooms.find(small.build(200, {28, 29})));
    // This comes after lining up, so that the patient is in the line and in the pocket at once.
    putDown(person, {}, pocket);
    const auto served = only<Served>(small.pass(20));
    ASSERT_EQ(served.size(), 1u);
    // The one who is shut in is as thirsty as the other but can't reach the tap, and must not keep
    // it from being used.
    EXPECT_EQ(served.front().who, other);
}

}  // namespace
