#pragma once

#include "app/views/second_tap.h"
#include "engine/node.h"
#include "engine/registration.h"

namespace engine {
class Panel;
}

// The three ways to bring more patients today, over the window of the day's patients. It goes with its owner.
class MorePatientsPanel {
 public:
    explicit MorePatientsPanel(engine::Node& layer);
    ~MorePatientsPanel();

 private:
    void refreshUi();
    void buyForMoney(int offer);
    void buyForGems();

    engine::Handle<engine::Panel> card_;
    SecondTap second_tap_;
    engine::Registration listening_;
};
