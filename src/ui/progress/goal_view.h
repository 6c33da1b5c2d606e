#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// One goal with its three parts and its rewards: the present one, or a past one by its id.
class GoalView final : public DialogScreen {
 public:
    explicit GoalView(engine::Panel& window);
    void asked(const std::any& goal, const std::any&) override;

 private:
    void show();
    void claim();

    engine::Panel& window_;
    int past_goal_ = 0;
    engine::Registration changed_;
};

// All goals by their numbers.
class GoalsView final : public DialogScreen {
 public:
    explicit GoalsView(engine::Panel& window);
};
