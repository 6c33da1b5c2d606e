#pragma once

#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// Answers to what players ask, by groups.
class HospitalTips final : public DialogScreen {
 public:
    explicit HospitalTips(engine::Panel& window);

 private:
    void showGroup(int group);

    engine::Panel& window_;
    Tabs groups_;
};
