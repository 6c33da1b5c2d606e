#pragma once

#include <string>

#include "app/views/second_tap.h"
#include "data/vehicles.h"
#include "engine/widgets/panel.h"

std::string pictureOf(const VehicleRow& car);
// What one compares cars by, into labels named "speed" and "bonus".
void showVirtues(engine::Panel& panel, const VehicleRow& car);

// The dealer's page of the garage: all models at the left, the chosen one at the right, in a colour to
// choose.
class CarDealer {
 public:
    explicit CarDealer(engine::Panel& page);

    // The page opens, at the model that was chosen last.
    void open();

 private:
    void select(const CarModel& model);
    void step(int by);
    void showCar();
    void buy();

    engine::Panel& page_;
    engine::Panel& chosen_;
    CarModel model_;
    int colour_ = 1;
    // Gems take two taps.
    SecondTap buying_;
};
