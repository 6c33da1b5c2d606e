/*
 * Runs the dealer's page, where a model, a colour and then the purchase are chosen. `model_` and
 * `colour_` hold the choice: select() sets the model and rebuilds the cards, step() changes the
 * colour, and both end in showCar(), which redraws the chosen car from them. buy() reads the same
 * two and passes the car on to CarMgr. Colours count from 1 to the model's `colours`.
 */
#include "ui/vehicles/car_dealer.h"

#include "app/events/bonus_days.h"
#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/vehicles/car_mgr.h"
#include "data/lang.h"
#include "data/perks.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/windows/keep_up.h"
#include "ui/windows/tabs.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

// Both the price on the button and the check in buy() come from here, so the rate of the day
// counts for both.
Price priceNow(const VehicleRow& car) {
    return priceOf(car, BonusDays::getInstance().rate(perk::car_price));
}

constexpr const char* layout = "ui/ui/vehicles_ui.layout";

// The model has to have a row for this colour, as the result of get() is dereferenced.
const VehicleRow& rowOf(const CarModel& model, int colour) {
    return *VehicleRow::get(model.car(colour));
}

}  // namespace

std::string pictureOf(const VehicleRow& car) {
    return "vehicles/vehicle_" + std::to_string(car.id) + ".png";
}

void showVirtues(Panel& panel, const VehicleRow& car) {
    widget<Label>(panel, "speed").setText(std::to_string(car.attr_speed));
    // 100 stands for no gain: a car with 120 is shown with 20 percent.
    widget<Label>(panel, "bonus").setText("+" + asPercent(car.attr_money - 100));
}

CarDealer::CarDealer(Panel& page)
    : page_(page), chosen_(widget<Panel>(page, "chosen")), model_(carModels().front()) {
    widget<Button>(page, "previous").onClick([this] { step(-1); });
    widget<Button>(page, "next").onClick([this] { step(1); });
    widget<Button>(page, "buy").onClick([this] { buy(); });
    keepUp(page, [this] { showCar(); });
}

void CarDealer::open() {
    // Keeps the model, but select() puts the colour back to the first.
    select(model_);
}

void CarDealer::select(const CarModel& model) {
    model_ = model;
    colour_ = 1;
    auto& models = widget<engine::List>(page_, "models");
    models.clear();
    for (const CarModel& one : carModels()) {
        auto& card = static_cast<Button&>(models.addItem(engine::makeFromLayout(layout, "model")));
        widget<Sprite>(card, "car").setImage(pictureOf(rowOf(one, 1)));
        widget<Label>(card, "name").setText(getlang(rowOf(one, 1).name));
        card.setEnabled(one.id != model.id);
        card.onClick([this, one] { select(one); });
    }
    models.arrange();
    showCar();
}

void CarDealer::step(int by) {
    // Goes round at both ends. With 4 colours, back from 1 gives (0 - 1 + 4) % 4 + 1 = 4, and on
    // from 4 gives (3 + 1 + 4) % 4 + 1 = 1. Without the added `colours`, the remainder of -1 would
    // be negative.
    colour_ = (colour_ - 1 + by + model_.colours) % model_.colours + 1;
    showCar();
}

void CarDealer::showCar() {
    // A first tap on "buy" was for the car shown before, so it must not count for this one.
    buying_.forget();
    const VehicleRow& car = rowOf(model_, colour_);
    widget<Sprite>(chosen_, "car").setImage(pictureOf(car));
    widget<Label>(chosen_, "name").setText(getlang(car.name));
    showVirtues(chosen_, car);
    // A rate of 100 leaves the rest as it is.
    const bool quicker = BonusDays::getInstance().rate(perk::car_rest) != 100;
    widget<Label>(chosen_, "rest").setText(formatTime(restAfter(car, Ride::cured, quicker)));
    showPrice(widget<Button>(chosen_, "buy"), priceNow(car));
    for (const char* arrow : {"previous", "next"}) chosen_.find(arrow)->setVisible(model_.colours > 1);
    showDots(widget<Panel>(chosen_, "dots"), colour_ - 1, model_.colours);
    page_.arrange();
}

void CarDealer::buy() {
    const VehicleRow& car = rowOf(model_, colour_);
    // The gems are checked first: if they don't suffice, the tap doesn't reach `buying_`.
    if (hasGems(priceNow(car).gems) && buying_.on()) CarMgr::getInstance().buy(car);
}
