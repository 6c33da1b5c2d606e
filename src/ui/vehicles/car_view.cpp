/*
 * Runs the garage window with its four tabs: parking places, cars in the garage, the dealer and
 * the log of trips. selectTag() makes one page visible and show() fills it from CarMgr, again
 * after each change there. The states of parked cars pass with time, so showStates() updates them
 * every second without rebuilding the places. `place_` links two tabs: a tap on a free place leads
 * to the garage, and the car used next is parked there. The dealer's page is left to CarDealer.
 */
#include "ui/vehicles/car_view.h"

#include <string>
#include <utility>

#include "data/lang.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/help/window_help.h"
#include "ui/patients/disease_facts.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char *layout = "ui/ui/vehicles_ui.layout", *duty_layout = "ui/vehicle_duty.layout";
// In the order of the tabs, whose numbers start at 1: selectTag() takes pages[page - 1].
constexpr const char* pages[] = {"parking", "garage", "dealer", "log"};
constexpr int rests = 631271, drives = 675902;
// The texts of the duties follow one another from here, in the order of Duty: number 3 has 631275.
constexpr int first_duty = 631273;
constexpr int left_cured = 631287, left_uncured = 631288;

CarMgr& cars() {
    return CarMgr::getInstance();
}

std::string signOf(Duty duty) {
    switch (duty) {
        case Duty::all:
            return "vehicles/vehicles_duty_all.png";
        case Duty::cured:
            return "vehicles/vehicles_duty_cured.png";
        case Duty::uncured:
            return "vehicles/vehicles_duty_failed.png";
        case Duty::garage:
            return "kit/icon_car.png";
        default:
            return "vehicles/vehicles_duty_idle.png";
    }
}

// What a car does that isn't at home; empty for one that is.
std::string stateOf(int place) {
    // A car with a passenger has no words either, as showStates() shows the passenger's face for
    // it.
    if (!cars().parked(place).car || cars().isIdle(place) || cars().passenger(place)) return "";
    // With seconds left the car rests and the words count them down; at 0 it is still on its way.
    const int left = cars().secondsLeft(place);
    return left ? fillText(rests, clockText(left)) : std::string(getlang(drives));
}

}  // namespace

CarView::CarView(Panel& window)
    : window_(window),
      tabs_(window, "tab", log, [this](int tab) { selectTag(tab); }),
      dealer_(widget<Panel>(window, "dealer")) {
    constexpr int about = 631278, lines = 5;
    explainWith(widget<Button>(window, "help"), about, lines);
    // They come and go by themselves.
    listening_.push_back(
        cars().changed.listen([this] { engine::stage().onceUntouched(window_, [this] { show(); }); }));
    // Whoever has bought a car is led to the garage, where it can be put to use.
    listening_.push_back(cars().bought.listen([this] { selectTag(garage); }));
    window.every(1, [this] { showStates(); });
    selectTag(parking);
}

void CarView::selectTag(int tab, int place) {
    // Set anew at every change of tab, so a free place that was tapped earlier isn't kept for a
    // later visit to the garage.
    place_ = place;
    tab_ = tab;
    tabs_.show(tab);
    for (int page = parking; page <= log; ++page) window_.find(pages[page - 1])->setVisible(page == tab);
    // show() has no branch for the dealer, whose page fills itself here.
    if (tab == dealer) dealer_.open();
    show();
}

void CarView::show() {
    if (tab_ == parking) showParking();
    if (tab_ == garage) showGarage();
    if (tab_ == log) showTrips();
    window_.arrange();
}

// --- The parking places

void CarView::showParking() {
    auto& list = widget<engine::List>(window_, "places");
    list.clear();
    for (int place = 1; place <= CarWays::places; ++place) {
        const ParkedCar& parked = cars().parked(place);
        auto& space = static_cast<Button&>(
            list.addItem(engine::makeFromLayout(layout, parked.car ? "space" : "free_space")));
        // showStates() finds the spaces again by these names.
        space.setName("place" + std::to_string(place));
        // Whether the place is free is settled when the row is made; a change in CarMgr makes the
        // rows anew.
        space.onClick(
            [this, place, free = !parked.car] { free ? selectTag(garage, place) : showPolicy(place); });
        if (!parked.car) {
            constexpr int in_the_sun = 8;
            if (place == in_the_sun) space.setImage("vehicles/vehicles_space_cat.png");
            continue;
        }
        widget<Sprite>(space, "car").setImage(pictureOf(*parked.car));
        widget<Sprite>(space, "duty").setImage(signOf(parked.duty));
        widget<Label>(space, "name").setText(getlang(parked.car->name));
        showVirtues(space, *parked.car);
    }
    list.arrange();
    // The new spaces have no state yet, and would otherwise wait for the next second to get one.
    // They must have their names by now.
    showStates();
}

void CarView::showStates() {
    // Called every second on whichever tab, but the spaces matter on this one alone.
    if (tab_ != parking) return;
    for (int place = 1; place <= CarWays::places; ++place) {
        engine::Node* const space = window_.find("place" + std::to_string(place));
        // Free places have another layout, and there is nothing to say about them.
        if (!space || !cars().parked(place).car) continue;
        const int passenger = cars().passenger(place);
        const std::string state = stateOf(place);
        space->find("passenger")->setVisible(passenger != 0);
        if (passenger) widget<Sprite>(*space, "face").setImage(portraitOf(passenger));
        space->find("state")->setVisible(!state.empty());
        widget<Label>(*space, "words").setText(state);
    }
}

// There must be a car at this place, since its row is dereferenced; a tap on a free one leads to
// the garage instead.
void CarView::showPolicy(int place) {
    const ParkedCar& parked = cars().parked(place);
    Panel& board = addPopup(window_, duty_layout);
    widget<Sprite>(board, "car").setImage(pictureOf(*parked.car));
    widget<Label>(board, "name").setText(getlang(parked.car->name));
    auto& choices = widget<Panel>(board, "choices");
    for (int number = 1; number <= duties; ++number) {
        const Duty duty{number};
        auto& choice = static_cast<Button&>(choices.adopt(engine::makeFromLayout(duty_layout, "choice")));
        widget<Sprite>(choice, "sign").setImage(signOf(duty));
        widget<Label>(choice, "words").setText(getlang(first_duty + number - 1));
        // The duty that the car has already can't be chosen again.
        choice.setEnabled(duty != parked.duty);
        // The board's parent is kept, because removing it takes the board along. If setDuty()
        // returns false, the popup stays open for another try.
        choice.onClick([veil = board.parent(), place, duty] {
            if (cars().setDuty(place, duty)) veil->remove();
        });
    }
    board.arrange();
}

// --- The garage and the log

void CarView::showGarage() {
    auto& list = widget<engine::List>(window_, "cars");
    list.clear();
    for (const auto& [id, number] : cars().garage()) {
        const auto* const car = VehicleRow::get(id);
        // A car without a row in the data has no name or picture to show, so it is left out.
        if (!car) continue;
        auto& card = list.addItem(engine::makeFromLayout(layout, "parked_inside"));
        widget<Label>(card, "name").setText(getlang(car->name));
        widget<Sprite>(card, "car").setImage(pictureOf(*car));
        // A number stands on the card from two cars on: 3 gives "x3", 1 gives nothing.
        widget<Label>(card, "number").setText(number > 1 ? "x" + std::to_string(number) : "");
        showVirtues(static_cast<Panel&>(card), *car);
        // The chosen place is good for one car. After a tap on free place 5, the first "use" parks
        // at 5 and sets `place_` to 0, which the next one passes on.
        widget<Button>(card, "use").onClick([this, id] { cars().park(id, std::exchange(place_, 0)); });
    }
    list.arrange();
    window_.find("no_cars")->setVisible(cars().garage().empty());
}

void CarView::showTrips() {
    // The totals come from CarMgr's own counts, not from the rows below: 12 cured and 3 uncured
    // make 15.
    const int cured = cars().tripsWith(Ride::cured), uncured = cars().tripsWith(Ride::uncured);
    widget<Label>(window_, "total").setText(formatNumber(cured + uncured));
    widget<Label>(window_, "cured").setText(formatNumber(cured));
    widget<Label>(window_, "uncured").setText(formatNumber(uncured));
    auto& list = widget<engine::List>(window_, "trips");
    list.clear();
    for (const CarTrip& trip : cars().trips()) {
        const auto* const car = VehicleRow::get(trip.car);
        if (!car) continue;
        // Whatever isn't a cured ride is shown as an uncured one, in the face, the sign and the
        // words alike.
        const bool well = trip.ride == Ride::cured;
        auto& row = list.addItem(engine::makeFromLayout(layout, "trip"));
        widget<Label>(row, "place").setText(std::to_string(trip.place));
        widget<Sprite>(row, "car").setImage(pictureOf(*car));
        widget<Sprite>(row, "face").setImage(portraitOf(trip.patient_kind, well));
        widget<Sprite>(row, "ride").setImage(signOf(well ? Duty::cured : Duty::uncured));
        widget<Label>(row, "how").setText(getlang(well ? left_cured : left_uncured));
        // Without a tip its part of the row is hidden, so the "+0" set below isn't seen.
        row.find("tip")->setVisible(trip.tip > 0);
        widget<Label>(row, "coins").setText("+" + formatNumber(trip.tip));
    }
    list.arrange();
    // Either this note or the totals are visible, never both.
    window_.find("no_trips")->setVisible(cars().trips().empty());
    window_.find("counted")->setVisible(!cars().trips().empty());
}
