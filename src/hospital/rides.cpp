/*
 * Lends balance cars to patients with a long walk and brings the cars home again. A car's trip
 * goes from none to awaits when checkBalanceCar books it, to rides and then returns on the two
 * calls of arriveOnCar, and back to none in dock. The rider keeps its target throughout, which is
 * how the room is found again on arrival. An empty car is not moved step by step: its place
 * follows from its way back and the time it set out, so both must change together.
 */
#include "hospital/rides.h"

#include <algorithm>

#include "data/device_types.h"
#include "data/map/ways.h"
#include "hospital/giving_way.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

// In points of the map. Whoever has less to go walks, and nobody makes a long way to a car.
constexpr double far_away = 400, nearby = 275;
// Each ride costs one charge and each minute gives one back, so an empty car is full after ten
// minutes.
constexpr int full = 10;
constexpr Step a_charge = seconds(60), look_around = seconds(10);
// A tile takes 0.15 seconds on it, 0.4 on foot.
constexpr int ride_pace = 37;
constexpr Step ride_tile = 9;

// The patient's record may still name a car from an earlier ride, since docking does not clear it.
// Only the car's user tells whether it is still this patient's.
Device* carOf(Hospital& hospital, const Person& person) {
    Device* const car = hospital.devices.find(hospital.patient(person.id).balance_car);
    return car && car->user == person.id ? car : nullptr;
}

// How far an empty car has come on its way back.
std::size_t tileOn(const Hospital& hospital, const Device& car) {
    // After 20 steps at 9 a tile, the car is on tile 2. The way must not be empty, or the size
    // less one would wrap round to a huge number; callers test that first.
    const auto driven = static_cast<std::size_t>((hospital.now - car.since) / ride_tile);
    return std::min(driven, car.back.size() - 1);
}

void dock(Device& car) {
    car.trip = Device::Trip::none;
    car.user = {};
    car.back.clear();
}

Device* freeCarNear(Hospital& hospital, Tile tile) {
    Device* nearest = nullptr;
    double least = nearby;
    for (Device& device : hospital.devices) {
        if (!isBalanceCar(device) || !device.placed || device.trip != Device::Trip::none || !device.energy)
            continue;
        // The limit starts at 275, so a car at exactly that distance is not taken. Of two equally
        // near, the first found wins.
        const double away = distanceBetween(tile, device.footprint.start);
        if (away < least) nearest = &device;
        least = std::min(least, away);
    }
    return nearest;
}

// The rest of the way on foot, and be it none.
void walkOn(Hospital& hospital, Person& person) {
    const Room* const room = hospital.rooms.find(person.target);
    person.pace = 100;
    person.doing = room ? Doing::to_room : Doing::free;
    if (room) addAi2Member(hospital, person, room->enter);
}

// On the car, as straight as the ways lead.
void ride(Hospital& hospital, Person& person, Device& car, const Room& room) {
    // The way is planned only now, from where the car was boarded to where the room's entrance is
    // at this moment.
    auto way = wayTo(hospital, person.walker.tile, room.enter);
    if (!way || way->empty()) {
        dock(car);
        return walkOn(hospital, person);
    }
    car.trip = Device::Trip::rides;
    // Must be derived before the way is moved away below.
    car.back = backwards(*way);
    person.pace = ride_pace;
    setOut(hospital, person, std::move(*way));
}

}  // namespace

bool isBalanceCar(const Device& device) {
    // The leading :: is needed: inside this namespace the plain name finds only the function for a
    // device.
    return ::isBalanceCar(device.type);
}

bool checkBalanceCar(Hospital& hospital, Person& person) {
    const Walker& walker = person.walker;
    if (!person.isPatient() || person.doing != Doing::to_room || person.isHeld() || person.pace != 100 ||
        !walker.hasWay() || distanceBetween(walker.tile, walker.way.back()) < far_away)
        return false;
    Device* const car = freeCarNear(hospital, walker.tile);
    // Nothing is booked until a car, a tile to board from and a way there are all found, so a
    // failure leaves the patient walking as before.
    const auto boarding = car ? getWalkableTile(hospital, car->footprint.start) : std::nullopt;
    auto way = boarding ? wayTo(hospital, walker.tile, *boarding) : std::nullopt;
    if (!way) return false;
    car->trip = Device::Trip::awaits;
    car->user = person.id;
    // Paid on booking, and not given back if the patient is called away before the ride.
    --car->energy;
    hospital.patient(person.id).balance_car = car->id;
    person.doing = Doing::riding;
    hospital.tell(Rode{person.id});
    setOut(hospital, person, std::move(*way));
    return true;
}

void arriveOnCar(Hospital& hospital, Person& person) {
    Device* const car = carOf(hospital, person);
    const Room* const room = hospital.rooms.find(person.target);
    // The first arrival is at the car and starts the ride. The second, or a first one whose room
    // has gone meanwhile, falls through and sends the car home.
    if (car && room && car->trip == Device::Trip::awaits) return ride(hospital, person, *car, *room);
    if (car) {
        car->trip = Device::Trip::returns;
        car->user = {};
        car->back = wayRound(hospital, person.walker.tile, std::move(car->back));
        car->since = hospital.now;
    }
    walkOn(hospital, person);
}

void leaveCar(Hospital& hospital, Person& person) {
    if (person.doing != Doing::riding) return;
    if (Device* const car = carOf(hospital, person)) dock(*car);
    stop(person);
    person.pace = 100;
    person.doing = Doing::free;
    person.target = {};
}

std::optional<EmptyCar> emptyCar(const Hospital& hospital, const Device& device) {
    if (device.trip != Device::Trip::returns || device.back.empty()) return std::nullopt;
    // On the last tile both ends are the same. After 20 steps the car is between tiles 2 and 3,
    // with 2/9 of the stretch behind it.
    const std::size_t here = tileOn(hospital, device), next = std::min(here + 1, device.back.size() - 1);
    const Tile from = device.back[here], to = device.back[next];
    return EmptyCar{from, to, static_cast<double>((hospital.now - device.since) % ride_tile) / ride_tile,
                    getMemberFaceTo(Facing::up_x, from, to, device.back.back())};
}

void driveRound(Hospital& hospital) {
    for (Device& car : hospital.devices) {
        if (car.trip != Device::Trip::returns || car.back.empty()) continue;
        // The tiles already driven are cut off and the clock starts anew below, or they would be
        // counted twice. At least one tile remains, because tileOn stops at the last.
        car.back.erase(car.back.begin(),
                       car.back.begin() + static_cast<std::ptrdiff_t>(tileOn(hospital, car)));
        const Tile here = car.back.front();
        car.back = wayRound(hospital, here, std::move(car.back));
        car.since = hospital.now;
    }
}

void rideRound(Hospital& hospital) {
    for (Device& device : hospital.devices) {
        if (!isBalanceCar(device)) continue;
        // A way of 12 tiles takes 108 steps; an empty one docks the car at once.
        const auto length = static_cast<Step>(device.back.size()) * ride_tile;
        if (device.trip == Device::Trip::returns && hospital.now - device.since >= length) dock(device);
        // All cars charge at the same moment of the hospital's clock, whatever their trip, not a
        // minute after their own last ride.
        if (hospital.now % a_charge == 0) device.energy = std::min(device.energy + 1, full);
    }
    if (hospital.now % look_around != 0) return;
    for (Person& person : hospital.people) checkBalanceCar(hospital, person);
}

}  // namespace hospital
