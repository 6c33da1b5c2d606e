#pragma once

#include "ui/windows/dialog_screen.h"

// The thief behind bars, and the coins that he had in his bag. They are the player's as soon as this opens,
// however it closes.
class CaughtView : public DialogScreen {
 public:
    explicit CaughtView(engine::Panel& window);
    void asked(const std::any& coins, const std::any&) override;

 private:
    engine::Panel& window_;
};
