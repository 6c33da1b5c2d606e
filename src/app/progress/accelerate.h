#pragma once

#include <string>

#include "app/rooms/room_dialog_target.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// Countdowns that end sooner: the server takes a book, and says how much time is left.
class Accelerate : public SessionModule<Accelerate> {
 public:
    void begin();
    // `book` is its name in the player's record.
    void read(const SpeedUpTarget& target, const std::string& book);

    // A book has done its work.
    engine::Signal<> shortened;

 private:
    void onUpdateCountdown(const Value& answer);

    engine::Registration answer_;
};
