#pragma once

#include <string>

#include "app/rooms/room_dialog_target.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"

// Countdowns that end sooner: the server takes a book, and says how much time is left.
class Accelerate : public SessionModule<Accelerate> {
 public:
    void init();
    // `book` is its name in the player's record.
    void read(const SpeedUpTarget& target, const std::string& book);

    // A book has done its work.
    engine::Signal<> shortened;

 private:
    void response_update_cd(const Value& answer);

    engine::Registration answer_;
};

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
    void wait();
    void flash();
    void payGems();

    engine::Panel& window_;
    SpeedUpTarget target_;
    engine::Handle<> waiting_;
    engine::Registration shortened_;
};
