#pragma once

#include "ui/windows/dialog_screen.h"

// Answers to what players ask, by groups.
class HospitalTips final : public DialogScreen {
 public:
    explicit HospitalTips(engine::Panel& window);

 private:
    void showGroup(int group);

    engine::Panel& window_;
};
