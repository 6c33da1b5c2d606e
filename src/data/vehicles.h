// The cars that take patients home, for the garage and for the server: what they cost, whom they drive, what
// a trip earns and how long they rest after it.
#pragma once

#include <vector>

#include "data/devices.h"
#include "data/prices.h"

// Whom a parked car takes. The numbers travel.
enum class Duty { none = 0, all = 1, cured = 2, uncured = 3, idle = 4, garage = 5 };
inline constexpr int duties = 5;

// How a passenger left the hospital. These travel, too.
enum class Ride { cured = 1, uncured = 2 };

constexpr bool takes(Duty duty, Ride ride) {
    return duty == Duty::all || duty == (ride == Ride::cured ? Duty::cured : Duty::uncured);
}

// The dealer has no use for two of them: they are gifts.
bool isForSale(const VehicleRow& car);
// The models of the dealer, upwards. A car is its model and a digit for its colour, from 1.
struct CarModel {
    int id;
    int colours;

    int car(int colour) const { return id * 10 + colour; }
};
std::vector<CarModel> carModels();

// The garage lists the last trips.
inline constexpr int trips_listed = 10;

// `discount`: the activity perk::car_price.
Price priceOf(const VehicleRow& car, int discount = 100);
// What a cured patient of this kind leaves: half as much again as its treatment earned, and more in a better
// car.
long long tipOf(const VehicleRow& car, int patient_kind);
// Seconds. `quicker`: the activity perk::car_rest runs.
int restAfter(const VehicleRow& car, Ride ride, bool quicker = false);
