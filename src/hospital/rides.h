// Balance cars, on which patients ride to a room that is far away.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

bool isBalanceCar(const Device& device);

// Somebody on its way to a room takes one, if it is far from there and a free one near. False otherwise.
bool checkBalanceCar(Hospital& hospital, Person& patient);
// It has reached the car, or the room.
void arriveOnCar(Hospital& hospital, Person& patient);
// It is called away from the car, which is back at its base at once.
void leaveCar(Hospital& hospital, Person& patient);

// Where an empty car is that drives back by itself, and where it goes next; nothing for all others.
struct EmptyCar {
    Tile from, to;
    double progress;
    Facing facing;
};
std::optional<EmptyCar> emptyCar(const Hospital& hospital, const Device& device);
// Something stands in the way of empty cars.
void driveRound(Hospital& hospital);

// Once a second: cars come home and gain power, and who walks looks around for one.
void rideRound(Hospital& hospital);

}  // namespace hospital
