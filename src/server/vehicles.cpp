// The cars that take patients home: bought, parked, and paid by their passengers.
#include <optional>
#include <string>
#include <vector>

#include "data/care_rules.h"
#include "data/map/car_ways.h"
#include "data/patients.h"
#include "data/rooms.h"
#include "data/vehicles.h"
#include "framework/serialize.h"
#include "server/boosts.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/why.h"

namespace server {
namespace {

// Whole seconds on both sides, and a game that is a little ahead.
constexpr int ahead = 2;

// --- The garage: cars that aren't parked.

int numberOf(const Player& player, int car) {
    // No row means 0, because give deletes the row with the last car of a kind.
    return player.database
        .first<int>("SELECT number FROM garage WHERE player = ? AND car = ?", player.id, car)
        .value_or(0);
}

// Registered below for goods of this kind, so `by` is negative when a car leaves the garage, as in
// park. With one car left, -1 gives 0 and deletes the row, while -2 would give -1 and is refused
// before anything is written. The game is told the new total, not the difference.
bool give(const Player& player, int car, std::int64_t by) {
    const std::int64_t number = numberOf(player, car) + by;
    if (!VehicleRow::get(car) || number < 0) return false;
    if (number) {
        player.database.run("INSERT OR REPLACE INTO garage VALUES (?, ?, ?)", player.id, car, number);
    } else {
        player.database.run("DELETE FROM garage WHERE player = ? AND car = ?", player.id, car);
    }
    player.send("update_garage_resp", {{"id", std::to_string(car)}, {"num", std::to_string(number)}});
    return true;
}

void sendGarage(Player& player, const Value&) {
    struct Car {
        int id, number;
    };
    Value list = Value::table();
    for (const auto& [id, number] :
         player.database.all<Car>("SELECT car, number FROM garage WHERE player = ?", player.id))
        list.set(std::to_string(id), number);
    player.send("get_garage_resp", {{"rt", std::move(list)}});
}

void buy(Player& player, const Value& request) {
    const auto* const car = rowIn<VehicleRow>(request["id"]);
    // The tests run from left to right: the row is looked up before its price is read, and the
    // exchange comes last, since it is the step that changes something. The deed counts only if it
    // went through.
    const bool done =
        car && isForSale(*car) &&
        exchange(player,
                 {{Count::gems, -priceOf(*car, rate(player, perk::car_price)).gems}, {vehicle(car->id), 1}},
                 Reason::none);
    if (done) did(player, Deed::vehicle_bought);
    player.send("buy_car_resp", {{"ret", done ? "1" : "0"}});
}

// --- The parking places.

struct Parked {
    int place, car;
    Duty duty;
    std::int64_t back;  // when it has rested
};

// Gives nothing both for a number outside 1 to CarWays::places and for an empty place. Whoever has
// to tell the two apart checks the number first, as park does.
std::optional<Parked> parkedOn(const Player& player, const Value& place) {
    const auto number = numberIn(place, 1, CarWays::places);
    if (!number) return std::nullopt;
    return player.database.first<Parked>(
        "SELECT place, car, duty, back FROM parking WHERE player = ? AND place = ?", player.id, *number);
}

// Player and place are the key, so this overwrites whatever stands there. That is right for a
// changed duty or rest, but a new car may only come here once the place is known to be empty, or
// the old one would be lost.
void keep(const Player& player, const Parked& car) {
    player.database.run("INSERT OR REPLACE INTO parking VALUES (?, ?, ?, ?, ?)", player.id, car.place,
                        car.car, car.duty, car.back);
}

Value described(const Parked& car) {
    return {{"id", car.car}, {"policy", static_cast<int>(car.duty)}};
}

void sendParking(Player& player, const Value&) {
    // The parking may be that of another hospital which the player is looking at, so the rows are
    // read for `shown`, while the time is the player's own.
    const Player shown = player.onShow();
    Value list = Value::table();
    for (const Parked& car : player.database.all<Parked>(
             "SELECT place, car, duty, back FROM parking WHERE player = ?", shown.id)) {
        Value record = described(car);
        // cd is the moment at which the car is back, not the seconds that remain, and is left out
        // once that has passed.
        if (car.back > player.now) record.set("cd", car.back);
        list.set(car.place, serialize(record));
    }
    player.send("get_parking_resp", {{"rt", std::move(list)}});
}

void park(Player& player, const Value& request) {
    const auto place = numberIn(request["pos"], 1, CarWays::places);
    const auto* const row = rowIn<VehicleRow>(request["id"]);
    // The exchange must stay last: it takes the car out of the garage, which may not happen when
    // the place is wrong or taken. The refusal is only reached for a taken place.
    if (!place || !row || (parkedOn(player, request["pos"]) && !refuse(player, Why::place_is_taken)) ||
        !exchange(player, {{vehicle(row->id), -1}}, Reason::none))
        return player.send("addtoparking_resp", {{"ret", "0"}});
    // A `back` of 0 is long past, so a car that has just been parked can drive at once.
    const Parked car{*place, row->id, Duty::all, 0};
    keep(player, car);
    player.send("addtoparking_resp",
                {{"ret", "1"}, {"pos", std::to_string(*place)}, {"rt", serialize(described(car))}});
}

// A refusal is not told: the game has checked the same.
void setDuty(Player& player, const Value& request) {
    auto car = parkedOn(player, request["pos"]);
    const auto duty = numberIn(request["policy"], 1, duties);
    if (!car || !duty) return;
    car->duty = Duty{*duty};
    // This duty is never stored: it means that the car leaves its place and goes back among those
    // in the garage.
    if (car->duty == Duty::garage) {
        // The garage keeps only numbers and would forget the rest, so that a car parked anew could
        // drive at once. Hence it must have rested first, give or take `ahead`: one that is back
        // at 100 may go from 98 on.
        if (car->back > player.now + ahead) return;
        // The garage takes the car before the place is cleared. If it doesn't, the car stays
        // parked.
        if (!exchange(player, {{vehicle(car->car), 1}}, Reason::none)) return;
        player.database.run("DELETE FROM parking WHERE player = ? AND place = ?", player.id, car->place);
    } else {
        keep(player, *car);
    }
    player.send("update_parking_resp",
                {{"pos", std::to_string(car->place)}, {"policy", std::to_string(*duty)}});
}

// --- Trips. Only somebody who has been cured leaves a tip, once.

void hear(const Player& player, Deed deed, std::int64_t times, int disease) {
    // Counts the cured by disease, as a store of tips from which takePassenger draws one for each
    // trip.
    if (deed != Deed::cured) return;
    // Cloning has a second one, who is as well as the first.
    if (getTargetRoom(disease, treatment_step) == clone_room) times *= 2;
    // Without a parked car the SELECT gives no row and nobody is counted, so whoever is cured
    // before the first car stands there leaves no tip later. Otherwise the first one of a disease
    // makes the row and the next ones add to it.
    player.database.run(
        "INSERT INTO passenger SELECT ?, ?, ? WHERE EXISTS (SELECT 1 FROM parking WHERE player = ?)"
        " ON CONFLICT DO UPDATE SET number = number + excluded.number",
        player.id, disease, times, player.id);
}

// One statement tests and takes. With nobody left it changes no row, which gives false, and the
// number can't fall below 0.
bool takePassenger(const Player& player, int disease) {
    return player.database.run(
               "UPDATE passenger SET number = number - 1 WHERE player = ? AND disease = ? AND number > 0",
               player.id, disease) > 0;
}

// The game reports a trip and gets no answer of its own. It names the place, car, passenger and
// kind of ride, but the tip is worked out here.
void drive(Player& player, const Value& request) {
    auto car = parkedOn(player, request["pos"]);
    const auto ride = numberIn(request["event"], 1, 2);
    const auto* const passenger = rowIn<PatientRow>(request["model"]);
    const auto* const kind = car ? VehicleRow::get(car->car) : nullptr;
    // The car named must be the one that stands there now, and it must have rested. This test and
    // the new `back` below both count from player.done, not player.now, and have to stay alike.
    if (!kind || !ride || !passenger || request["carid"].whole() != car->car ||
        car->back > player.done + ahead)
        return;
    const VehicleRow& row = *kind;
    long long tip = 0;
    // The ride is tested first, so that an uncured passenger uses up nobody who was counted. A
    // cured one for whom nobody is left still makes a trip and tires the car, with a tip of 0.
    if (Ride{*ride} == Ride::cured && takePassenger(player, passenger->disease)) {
        tip = tipOf(row, passenger->id);
        exchange(player, {{Count::money, tip}}, Reason::none);
    }
    // restAfter learns only whether the perk changes anything, that is whether its rate differs
    // from 100, not by how much.
    car->back = player.done + restAfter(row, Ride{*ride}, rate(player, perk::car_rest) != 100);
    keep(player, *car);
    // Counted by kind of ride, since sendTrips asks for the cured and the uncured apart.
    did(player, Deed::trip_made, 1, *ride);
    player.database.run(
        "INSERT INTO trip (player, car, passenger, ride, place, tip) VALUES (?, ?, ?, ?, ?, ?)", player.id,
        car->car, passenger->id, *ride, car->place, tip);
    // Runs after the insert, so the new trip is among those that stay and the oldest beyond
    // trips_listed goes.
    player.database.run(
        "DELETE FROM trip WHERE player = ? AND id NOT IN"
        " (SELECT id FROM trip WHERE player = ? ORDER BY id DESC LIMIT ?)",
        player.id, player.id, trips_listed);
}

// The game asks when a car begins to rest, and when it comes back.
void sendRest(Player& player, const Value& request) {
    auto car = parkedOn(player, request["pos"]);
    if (!car) return player.send("setcarcd_resp", {{"ret", "0"}});
    // stime gives the server's clock beside cd, which is a moment on that clock. A car that is
    // back within `ahead` seconds gets no cd and counts as rested, just as drive would accept it.
    Value answer{{"ret", "1"}, {"pos", std::to_string(car->place)}, {"stime", std::to_string(player.now)}};
    if (car->back > player.now + ahead) answer.set("cd", std::to_string(car->back));
    player.send("setcarcd_resp", answer);
}

void sendTrips(Player& player, const Value&) {
    struct Trip {
        int car, passenger, ride, place;
        std::int64_t tip;
    };
    std::vector<Value> log;
    for (const Trip& trip : player.database.all<Trip>(
             "SELECT car, passenger, ride, place, tip FROM trip WHERE player = ? ORDER BY id", player.id)) {
        Value entry{
            {"carid", trip.car}, {"model", trip.passenger}, {"event", trip.ride}, {"pos", trip.place}};
        if (Ride{trip.ride} == Ride::cured) entry.set("money", trip.tip);
        log.emplace_back(serialize(entry));
    }
    // The totals come from the deeds and not from the table, where old trips are deleted; they can
    // be larger than the log is long.
    const auto with = [&](Ride ride) { return times(player, Deed::trip_made, static_cast<int>(ride)); };
    player.send("car_log_lst_resp", {{"rt", Value{{"cured", with(Ride::cured)},
                                                  {"failed", with(Ride::uncured)},
                                                  {"log", Value::list(std::move(log))}}}});
}

// Ties the parts together: `give` moves cars for an exchange, and `hear` learns of cured patients,
// whom drive later turns into tips.
const Feature vehicles({
    .name = "vehicles",
    .tables = {"CREATE TABLE garage (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " car INTEGER NOT NULL, number INTEGER NOT NULL, PRIMARY KEY (player, car)) WITHOUT ROWID;"
               "CREATE TABLE parking (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " place INTEGER NOT NULL, car INTEGER NOT NULL, duty INTEGER NOT NULL, back INTEGER NOT NULL,"
               " PRIMARY KEY (player, place)) WITHOUT ROWID;"
               "CREATE TABLE passenger (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " disease INTEGER NOT NULL, number INTEGER NOT NULL,"
               " PRIMARY KEY (player, disease)) WITHOUT ROWID;"
               "CREATE TABLE trip (id INTEGER PRIMARY KEY,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, car INTEGER NOT NULL,"
               " passenger INTEGER NOT NULL, ride INTEGER NOT NULL, place INTEGER NOT NULL,"
               " tip INTEGER NOT NULL);"
               "CREATE INDEX trip_player ON trip (player)"},
    .handlers = {{"buy_car", buy},
                 {"get_garage", sendGarage},
                 {"get_parking", sendParking},
                 {"update_parking", setDuty},
                 {"addtoparking", park},
                 {"setcarcd", sendRest},
                 {"car_log_lst", sendTrips},
                 {"car_trip_report", drive}},
    .gives = {{GoodKind::vehicle, give}},
    .hears = hear,
});

}  // namespace
}  // namespace server
