/*
 * Two kinds of car are tried in a small hospital: those that drive leaving patients home, set as a
 * list of duties in the conditions, and a placed device that carries somebody across the land. For
 * the first, getOutPatient picks a car number at once and the ride itself shows up as time passes.
 * For the second, findBestPath starts a ride, and the person and the device each have to get out
 * of it in a sound state.
 */
#include <gtest/gtest.h>

#include "hospital/cars.h"
#include "hospital/departures.h"
#include "hospital/devices.h"
#include "hospital/planner.h"
#include "hospital/rides.h"
#include "hospital/ways.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

TEST(Cars, WhoLeavesTakesTheFirstCarThatIsMeantForIt) {
    const struct {
        Ending ending;
        Event event;
        int car;
    } cases[] = {
        {cured, Event::normal, 2},     {untreated, Event::normal, 1}, {sent_away, Event::normal, 1},
        {cured, Event::tournament, 0}, {cured, Event::summer, 0},     {handed_over, Event::normal, 0},
        {dead, Event::normal, 0},
    };
    // A car's number is its place in the list counted from 1, and 0 means none. With uncured,
    // cured, all, a cured patient passes over car 1 and takes 2 before the general car 3 is asked,
    // while an untreated one already fits car 1.
    for (const auto& [ending, event, car] : cases) {
        SmallHospital small;
        small.hospital.conditions.cars = {Duty::uncured, Duty::cured, Duty::all};
        const Id patient = small.patientAt(1, 200001);
        small.hospital.patient(patient).event = event;
        ASSERT_TRUE(getOutPatient(small.hospital, patient, ending));
        // The number has to be read before time passes, since the patient is gone afterwards.
        EXPECT_EQ(small.hospital.patient(patient).car, car) << static_cast<int>(ending);
        const auto rides = only<AtCar>(small.pass(60));
        ASSERT_EQ(rides.size(), car ? 1u : 0u) << static_cast<int>(ending);
        for (const AtCar& ride : rides) EXPECT_EQ(ride.car, car);
        EXPECT_FALSE(small.hospital.people.find(patient));
    }
}

TEST(Cars, EachTakesOnePassenger) {
    SmallHospital small;
    // No time passes between the three, so no car comes free again: the first takes car 1, the
    // second skips the idle car 2 and takes 3, the third gets 0.
    small.hospital.conditions.cars = {Duty::all, Duty::idle, Duty::all};
    std::vector<int> cars;
    for (int i = 0; i < 3; ++i) {
        const Id patient = small.patientAt(1, 200001);
        getOutPatient(small.hospital, patient, untreated);
        cars.push_back(small.hospital.patient(patient).car);
    }
    EXPECT_EQ(cars, (std::vector{1, 3, 0}));
    EXPECT_TRUE(passengerOf(small.hospital, 3));
}

// From one end of the land to the other, with a car at the side.
struct LongWay : SmallHospital {
    LongWay() {
        room = build(100, {20, 22});
        hire(Kind::doctor, room);
        // The last argument is the energy it starts with, and setting out on one ride takes it
        // from 10 to 9.
        car = placeDevice(hospital, 435, {{44, 60}, {2, 2}}, 10);
        patient = patientAt(1, 200001);
        putDown(*hospital.people.find(patient), {}, {46, 58});
    }
    // Both lookups go by id every time and expect a hit, so neither may be called once its object
    // is gone.
    Device& device() { return *hospital.devices.find(car); }
    Person& person() { return *hospital.people.find(patient); }

    Id room, car, patient;
};

TEST(BalanceCars, CarryWhoHasFarToGoAndComeBackAlone) {
    LongWay way;
    ASSERT_TRUE(findBestPath(way.hospital, way.person()));
    ASSERT_EQ(way.person().doing, Doing::riding);
    EXPECT_EQ(way.device().energy, 9);
    // It stops at the first step without a ride, so the next checks see the moment of arrival,
    // with the car still away from its place.
    for (int i = 0; i < 30 && way.person().doing == Doing::riding; ++i) way.pass(1);
    EXPECT_EQ(way.person().room, way.room);
    EXPECT_TRUE(emptyCar(way.hospital, way.device()));
    way.pass(15);
    EXPECT_EQ(way.device().trip, Device::Trip::none);
}

TEST(BalanceCars, AreFreeAgainWhateverHappens) {
    for (const int what : {1, 2, 3}) {
        LongWay way;
        findBestPath(way.hospital, way.person());
        way.pass(3);
        ASSERT_EQ(way.person().doing, Doing::riding);
        // The ride is broken off from each side in turn: by the passenger, by the room it leads
        // to, and by the car itself.
        if (what == 1) getOutPatient(way.hospital, way.patient, sent_away);
        if (what == 2) removeRoom(way.hospital, way.room);
        if (what == 3) loseDevice(way.hospital, way.car);
        way.pass(2);
        if (what == 3) {
            EXPECT_FALSE(way.hospital.devices.find(way.car));
        } else {
            EXPECT_EQ(way.device().trip, Device::Trip::none) << what;
        }
        // The pace has to be back at 100 even where the car that changed it no longer exists.
        EXPECT_EQ(way.person().pace, 100);
    }
}

}  // namespace
