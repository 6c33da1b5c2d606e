#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "app/vehicles/car_item.h"
#include "data/map/car_ways.h"
#include "data/vehicles.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "hospital/happenings.h"

// What stands on a parking place.
struct ParkedCar {
    const VehicleRow* car = nullptr;  // null for an empty place
    Duty duty = Duty::all;
    std::int64_t back_at = 0;  // by the server's clock, while it rests
};

struct CarTrip {
    int car = 0, patient_kind = 0;
    Ride ride = Ride::cured;
    int place = 0;
    long long tip = 0;
};

// The player's cars: those in the garage, those on the ten parking places and their trips. The simulation
// decides who is driven home and walks there; from the door of the car on, it is up to this one.
class CarMgr : public SessionModule<CarMgr> {
 public:
    // The hospital lives: marks the parking places and asks for the cars.
    void begin();

    // Another hospital comes on show: the places are empty until its cars are known.
    void reset();
    void askFor(const std::string& player_id) const;

    // --- What there is. Places are numbered from 1.

    // How many of each are not parked.
    const std::map<int, int>& garage() const { return garage_; }
    const ParkedCar& parked(int place) const { return places_.at(place - 1).parked; }
    // The kind of patient that it waits for, or 0.
    int passenger(int place) const;
    // It is neither on the road nor waits for somebody.
    bool isIdle(int place) const;
    // Until it is back; 0 when it isn't away.
    int secondsLeft(int place) const;
    // The last trips, the newest first, and how many there ever were.
    const std::vector<CarTrip>& trips() const { return trips_; }
    int tripsWith(Ride ride) const { return ride == Ride::cured ? cured_ : uncured_; }

    engine::Signal<> changed;
    engine::Signal<> bought;

    // --- What the player does. The player is told how it went.

    void buy(const VehicleRow& car);
    // On this place, or on the first free one.
    void park(int car, int place = 0);
    // False when that can't be now.
    bool setDuty(int place, Duty duty);

    // --- With the simulation.

    // Whom the cars take that stand ready.
    std::array<Duty, CarWays::places> ready() const;

 private:
    enum class Where { at_home, leaving, away, returning };
    struct Place {
        ParkedCar parked;
        Where where = Where::at_home;
        engine::Handle<CarItem> view;
    };

    void addPlaces();
    void show(Place& place);
    void pass();
    void depart(const hospital::AtCar& passenger);
    void comeBack(int number);
    void sendRest(int number, int kind) const;

    void onBuyCar(const Value& message);
    void onGarage(const Value& message);
    void onUpdateGarage(const Value& message);
    void onParking(const Value& message);
    void onUpdateParking(const Value& message);
    void onParked(const Value& message);
    void onCarCountdown(const Value& message);
    void onCarLogList(const Value& message);

    std::map<int, int> garage_;
    std::array<Place, CarWays::places> places_;
    std::vector<CarTrip> trips_;
    int cured_ = 0, uncured_ = 0;
    std::vector<engine::Registration> listening_;
};
