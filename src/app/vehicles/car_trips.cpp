// How the parked cars take patients home.
#include <algorithm>

#include "app/app.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/map/path_manager.h"
#include "app/map/tile_mgr.h"
#include "app/server_link.h"
#include "app/vehicles/car_mgr.h"
#include "data/map/ground.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "hospital/cars.h"
#include "net/server_messages.h"

namespace {

// comeBack sends this as the kind of rest, where depart sends the number of the ride.
constexpr int is_over = -1;
// The passenger gets in first.
constexpr double getting_in = 0.5, getting_in_uncured = 0.1;

const CarWays& ways() {
    return PathManager::getInstance().walkways().cars();
}

}  // namespace

void CarMgr::begin() {
    // The order matters: show() skips a place without a view, so the views come before any answer,
    // and the handlers listen before the requests go out.
    addPlaces();
    listening_.push_back(
        ServerMessages::getInstance().listen(*this, {{"buy_car_resp", &CarMgr::onBuyCar},
                                                     {"get_garage_resp", &CarMgr::onGarage},
                                                     {"update_garage_resp", &CarMgr::onUpdateGarage},
                                                     {"get_parking_resp", &CarMgr::onParking},
                                                     {"update_parking_resp", &CarMgr::onUpdateParking},
                                                     {"addtoparking_resp", &CarMgr::onParked},
                                                     {"setcarcd_resp", &CarMgr::onCarCountdown},
                                                     {"car_log_lst_resp", &CarMgr::onCarLogList}}));
    listening_.push_back(OnShow::getInstance().happened.listen([this](const auto& happenings) {
        for (const hospital::Happening& one : happenings) {
            if (const auto* const passenger = std::get_if<hospital::AtCar>(&one)) depart(*passenger);
        }
    }));
    listening_.push_back(engine::scheduler().every(1, [this] { pass(); }));
    auto& server = ServerLink::getInstance();
    server.send("get_garage");
    server.send("get_parking");
    server.send("car_log_lst");
}

void CarMgr::reset() {
    for (Place& place : places_) {
        place.parked = {};
        // This also calls off a departure: its delayed step gives up unless the place is still
        // leaving. A drive under way is stopped by showCar, through show().
        place.where = Where::at_home;
        show(place);
    }
    changed();
}

void CarMgr::askFor(const std::string& player_id) const {
    ServerLink::getInstance().send("get_parking", {{"pid", player_id}});
}

void CarMgr::addPlaces() {
    engine::Node* const map = MapMgr::getInstance().getMap();
    if (!map) return;
    // They are numbered from the last one of the map's file.
    const auto& objects = neededGroup(MapMgr::getInstance().plan(), "vehicle").objects;
    const int number = std::min(CarWays::places, static_cast<int>(objects.size()));
    // With ten objects, place 1 takes objects[9] and place 10 takes objects[0]. If the map has
    // fewer, the remaining places get no view, and ready(), depart() and pass() leave them out.
    for (int place = 1; place <= number; ++place) {
        const Tile tile = tilesOf(objects[objects.size() - place], MapMgr::getInstance().plan()).start;
        // Behind everything else: nobody walks there but their passengers.
        auto& view = map->add<CarItem>(CarWays::places + 1 - place);
        view.setPosition(TileMgr::getInstance().tileToPixel(tile));
        places_.at(place - 1).view = view;
    }
}

void CarMgr::show(Place& place) {
    if (!place.view) return;
    // A car is drawn only at home; in every other state the place looks empty. The cone goes too,
    // and pass() brings it back within a second if the car is away.
    place.view->showCar(place.parked.car && place.where == Where::at_home ? place.parked.car->id : 0);
    place.view->showCone("");
}

// --- Who is where

int CarMgr::passenger(int place) const {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    const hospital::Person* const person = hospital ? passengerOf(*hospital, place) : nullptr;
    return person ? person->model : 0;
}

bool CarMgr::isIdle(int place) const {
    // A car at home isn't idle while a passenger is on the way to it.
    return places_.at(place - 1).where == Where::at_home && !passenger(place);
}

int CarMgr::secondsLeft(int place) const {
    // An empty place has 0 in `back_at`, and a rest that is over lies in the past; both give 0.
    return static_cast<int>(std::max<std::int64_t>(0, parked(place).back_at - app().server_time));
}

std::array<Duty, CarWays::places> CarMgr::ready() const {
    // Places that fail the test below keep the zero value of Duty. In somebody else's hospital
    // that is all of them.
    std::array<Duty, CarWays::places> duties{};
    for (std::size_t i = 0; i < places_.size(); ++i) {
        const Place& place = places_[i];
        if (app().isMyCity && place.view && place.parked.car && place.where == Where::at_home)
            duties[i] = place.parked.duty;
    }
    return duties;
}

// --- A trip

void CarMgr::depart(const hospital::AtCar& passenger) {
    const int number = passenger.car;
    Place& place = places_.at(number - 1);
    // By the time the passenger arrives, the place may have been emptied or the car may be on
    // another trip.
    if (!place.parked.car || !place.view || place.where != Where::at_home) return;
    const VehicleRow& car = *place.parked.car;
    const Ride ride = passenger.cured ? Ride::cured : Ride::uncured;
    const auto kind = static_cast<int>(ride);
    CarTrip trip{car.id, passenger.model, ride, number, passenger.cured ? tipOf(car, passenger.model) : 0};
    Value report{{"pos", number}, {"event", kind}, {"carid", car.id}, {"model", passenger.model}};
    if (passenger.cured) {
        report.set("money", trip.tip);
        place.view->showTip(static_cast<int>(trip.tip));
    }
    ServerLink::getInstance().report("car_trip_report", report);
    // The list and the totals are kept up to date here, so the log needn't be asked for again
    // after each trip.
    trips_.insert(trips_.begin(), trip);
    if (trips_.size() > trips_listed) trips_.pop_back();
    ++(passenger.cured ? cured_ : uncured_);

    place.where = Where::leaving;
    // The place is looked up again when the delay ends, because a message or reset() may have
    // changed it in the meantime.
    place.view->once(passenger.cured ? getting_in : getting_in_uncured, [this, number, ride] {
        Place& place = places_.at(number - 1);
        if (!place.parked.car || place.where != Where::leaving) return;
        // The rest counts from the departure, not from the arrival. With a server time of 1000 and
        // a rest of 300, `back_at` is 1300; after a drive of 4 seconds the cone starts at about
        // 296.
        place.parked.back_at = app().server_time + restAfter(*place.parked.car, ride);
        sendRest(number, static_cast<int>(ride));
        // The end of the drive checks nothing: whatever empties or refills a place calls show(),
        // which stops the drive first.
        place.view->drive(ways().out(number), [this, number] {
            Place& place = places_.at(number - 1);
            place.where = Where::away;
            show(place);
            changed();
        });
    });
    changed();
}

void CarMgr::sendRest(int number, int kind) const {
    ServerLink::getInstance().send("setcarcd",
                                   {{"pos", number}, {"cdtype", kind}, {"id", parked(number).car->id}});
}

void CarMgr::pass() {
    for (int number = 1; number <= CarWays::places; ++number) {
        Place& place = places_.at(number - 1);
        // A car that is still leaving has its `back_at` already, but may turn back only once it is
        // off the map. Whoever is away has a car, which comeBack relies on.
        if (place.where != Where::away || !place.view) continue;
        const int left = secondsLeft(number);
        if (!left) {
            comeBack(number);
        } else {
            place.view->showCone(clockText(left));
        }
    }
}

void CarMgr::comeBack(int number) {
    Place& place = places_.at(number - 1);
    // Set at once, so that the next pass() doesn't bring the same car back a second time.
    place.where = Where::returning;
    sendRest(number, is_over);
    place.view->showCone("");
    // Must come before drive(), as showCar stops any drive and puts the car on its place; drive()
    // then moves it to the start of the way back.
    place.view->showCar(place.parked.car->id);
    place.view->drive(ways().back(number), [this, number] {
        Place& place = places_.at(number - 1);
        place.where = Where::at_home;
        show(place);
        changed();
    });
    changed();
}
