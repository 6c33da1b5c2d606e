/*
 * Passes the player's wishes about cars on to the server and keeps the state that the server
 * reports back. Buying, parking and a change of duty only send a request; the garage and the
 * places change when the answer reaches its handler, which then tells the listeners. Handlers that
 * change what stands on a place also redraw it. Places count from 1 in calls and messages but from
 * 0 in `places_`, so each number is checked or found here before it becomes an index.
 */
#include "app/vehicles/car_mgr.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "framework/log.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

constexpr int is_bought = 631267, is_parked = 631292;
constexpr int no_free_place = 631266, is_out = 631284, after_this_trip = 631265;

Duty dutyIn(const Value& policy) {
    const int number = policy.whole();
    // A number outside the known duties counts as no restriction.
    return number >= 1 && number <= duties ? Duty{number} : Duty::all;
}

// A newer game may have parked a car that this one can't show: for it the place is empty.
ParkedCar carIn(const Value& record) {
    const auto* const car = VehicleRow::get(record["id"].whole());
    if (!car) return logError("no car can be of type " + record["id"].text()), ParkedCar{};
    return {car, dutyIn(record["policy"]), record["cd"].integer()};
}

bool isPlace(int number) {
    return number >= 1 && number <= CarWays::places;
}

}  // namespace

// --- What the player does

void CarMgr::buy(const VehicleRow& car) {
    sendOnce("buy_car", {{"id", std::to_string(car.id)}});
}

void CarMgr::park(int car, int place) {
    if (!place) {
        // Searches for the first place whose car is null. With places 1 and 2 taken, the iterator
        // stands at index 2 and the place becomes 3.
        const auto free =
            std::ranges::find(places_, nullptr, [](const Place& one) { return one.parked.car; });
        if (free == places_.end()) return toast(no_free_place);
        place = static_cast<int>(free - places_.begin()) + 1;
    }
    // The place stays empty until onParked has the server's answer.
    sendOnce("addtoparking", {{"id", car}, {"pos", place}});
}

bool CarMgr::setDuty(int place, Duty duty) {
    // An empty place or an unchanged duty sends nothing. Only the way to the garage needs an idle
    // car; another duty may be chosen during a trip. True means that the request was sent, not
    // that the server agreed.
    if (!parked(place).car || parked(place).duty == duty) return false;
    if (duty == Duty::garage && !isIdle(place)) {
        toast(is_out);
        return false;
    }
    ServerLink::getInstance().send("update_parking", {{"policy", static_cast<int>(duty)}, {"pos", place}});
    return true;
}

// --- What the server says

void CarMgr::onBuyCar(const Value& message) {
    if (!doneOrTold(message["ret"])) return;
    toast(is_bought);
    bought();
}

void CarMgr::onGarage(const Value& message) {
    for (const auto& [car, number] : unserialize(message["rt"])) {
        // Only counts above 0 are stored, so a car of which none is left has no entry;
        // onUpdateGarage keeps to this by erasing.
        if (number.whole() > 0) garage_[car.whole()] = number.whole();
    }
    changed();
}

void CarMgr::onUpdateGarage(const Value& message) {
    const int car = message["id"].whole(), number = message["num"].whole();
    if (number > 0) {
        garage_[car] = number;
    } else {
        garage_.erase(car);
    }
    changed();
}

void CarMgr::onParking(const Value& message) {
    const Value list = unserialize(message["rt"]);
    for (int number = 1; number <= CarWays::places; ++number) {
        Place& place = places_.at(number - 1);
        // The server's list may be keyed by numbers or by their text, so both are tried. What is
        // found is serialized text itself and is unpacked once more.
        const Value& text = list[number].exists() ? list[number] : list[std::to_string(number)];
        place.parked = text.exists() ? carIn(unserialize(text)) : ParkedCar{};
        // Visitors see all of them.
        if (!app().isMyCity) place.parked.back_at = 0;
        // Needs `back_at` from the lines before. With 1000 there and a server time of 940, 60
        // seconds are left and the car starts as away; pass() then adds the cone. For visitors it
        // is 0, so each car stands at home.
        place.where = place.parked.car && secondsLeft(number) ? Where::away : Where::at_home;
        show(place);
    }
    changed();
}

void CarMgr::onUpdateParking(const Value& message) {
    const int number = message["pos"].whole();
    if (!isPlace(number)) return;
    Place& place = places_.at(number - 1);
    const Duty duty = dutyIn(message["policy"]);
    if (duty == Duty::garage) {
        place.parked = {};
        place.where = Where::at_home;
        show(place);
    } else {
        // The duty is stored at once, but ready() offers it to the simulation only while the car
        // is at home.
        if (!isIdle(number)) toast(after_this_trip);
        place.parked.duty = duty;
    }
    changed();
}

void CarMgr::onParked(const Value& message) {
    const int number = message["pos"].whole();
    if (!isDone(message["ret"]) || !isPlace(number)) return toast(did_not_work);
    Place& place = places_.at(number - 1);
    place.parked = carIn(unserialize(message["rt"]));
    place.where = Where::at_home;
    show(place);
    toast(is_parked);
    changed();
}

void CarMgr::onCarCountdown(const Value& message) {
    const int number = message["pos"].whole();
    if (!isDone(message["ret"]) || !isPlace(number)) return;
    // The server's time replaces the one that depart worked out for itself.
    places_.at(number - 1).parked.back_at = message["cd"].integer();
    changed();
}

void CarMgr::onCarLogList(const Value& message) {
    const Value log = unserialize(message["rt"]);
    cured_ = log["cured"].whole();
    uncured_ = log["failed"].whole();
    trips_.clear();
    for (const auto& [key, text] : log["log"]) {
        const Value trip = unserialize(text);
        trips_.push_back({trip["carid"].whole(), trip["model"].whole(),
                          trip["event"].whole() == 1 ? Ride::cured : Ride::uncured, trip["pos"].whole(),
                          trip["money"].integer()});
    }
    // Turned round before it is cut, so that the newest trips stay, in the order in which depart
    // adds its own.
    std::ranges::reverse(trips_);
    if (trips_.size() > trips_listed) trips_.resize(trips_listed);
    changed();
}
