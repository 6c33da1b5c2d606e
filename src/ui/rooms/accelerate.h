#pragma once

#include "app/rooms/room_dialog_target.h"
#include "engine/registration.h"
#include "ui/windows/dialog_screen.h"

// The window that offers books and gems for one countdown. It closes when no time is left.
class AccelerateView final : public DialogScreen {
 public:
    explicit AccelerateView(engine::Panel& window);
    void asked(const std::any& target, const std::any&) override;

 private:
    void refresh();
    int secondsLeft() const;
    int fullLength() const;
    int price() const;
    void flash();
    void payGems();

    engine::Panel& window_;
    SpeedUpTarget target_;
    engine::Registration shortened_;
};
