/*
 * Finds a parked car for a patient who leaves and brings the patient to it. The car number in the
 * patient's record is the whole reservation: lockCar looks for a place that no record holds, and
 * walkToCar gives it up when no way leads there. getIntoCar reports the arrival and sets a last
 * short countdown.
 */
#include "hospital/cars.h"

#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/map/ways.h"
#include "data/purposes.h"
#include "data/vehicles.h"
#include "hospital/ways.h"

namespace hospital {

// Ask with a number from 1 up: 0 means no car, and would match a patient who has none.
const Person* passengerOf(const Hospital& hospital, int car) {
    for (const Person& person : hospital.people) {
        if (person.isPatient() && hospital.patient(person.id).car == car) return &person;
    }
    return nullptr;
}

int lockCar(const Hospital& hospital, Event event, Ending ending) {
    const bool may_ride = ending == cured || ending == untreated || ending == sent_away;
    if (!may_ride || !purposeOf(event).rides_home) return 0;
    const Ride ride = ending == cured ? Ride::cured : Ride::uncured;
    // Parking places count from 1, the array from 0. Nothing is stored here, so a second call
    // before the number is in a record gives the same car.
    for (int car = 1; car <= CarWays::places; ++car) {
        const Duty duty = hospital.conditions.cars.at(static_cast<std::size_t>(car) - 1);
        if (takes(duty, ride) && !passengerOf(hospital, car)) return car;
    }
    return 0;
}

bool walkToCar(Hospital& hospital, Person& person) {
    Patient& patient = hospital.patient(person.id);
    if (!patient.car) return false;
    const Tile here = person.walker.tile;
    const Land land = hospital.ground.getLandID(here);
    auto way = joinLane(hospital.ground, here, hospital.walkways.cars().walk(land, patient.car));
    if (!way) {
        patient.car = 0;
        return false;
    }
    // Nobody wants to keep the driver waiting.
    constexpr int hurry = 50;
    person.pace = hurry;
    person.pace_until = never;
    setOut(hospital, person, std::move(*way));
    return true;
}

void getIntoCar(Hospital& hospital, Person& person) {
    const Patient& patient = hospital.patient(person.id);
    hospital.tell(AtCar{person.id, patient.car, person.model, patient.cured});
    person.until = hospital.now + milliseconds(patient.cured ? 500 : 100);
}

}  // namespace hospital
