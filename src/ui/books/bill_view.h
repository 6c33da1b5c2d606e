#pragma once

#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// What the hospital has cost today, beside yesterday.
class BillView final : public DialogScreen {
 public:
    explicit BillView(engine::Panel& window);

 private:
    void showCosts();

    engine::Panel& window_;
    engine::Registration changed_;
};

// The hospital can't pay its bill: it asks for help, pays in gems, or begins again without a coin.
class OutOfMoneyView final : public DialogScreen {
 public:
    explicit OutOfMoneyView(engine::Panel& window);

 private:
    void showWays();

    engine::Panel& window_;
    std::vector<engine::Registration> listening_;
};
