#pragma once

#include <vector>

#include "app/vehicles/car_mgr.h"
#include "engine/registration.h"
#include "ui/vehicles/car_dealer.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The garage: buy a car, park it, say whom it drives, and read what it has earned.
class CarView final : public DialogScreen {
 public:
    explicit CarView(engine::Panel& window);

 private:
    enum Tab { parking = 1, garage, dealer, log };
    // A car out of the garage goes to this place, or to the first free one.
    void selectTag(int tab, int place = 0);
    void show();

    void showParking();
    void showStates();
    void showGarage();
    void showTrips();
    void showPolicy(int place);

    engine::Panel& window_;
    Tabs tabs_;
    CarDealer dealer_;
    int tab_ = 0, place_ = 0;
    std::vector<engine::Registration> listening_;
};
