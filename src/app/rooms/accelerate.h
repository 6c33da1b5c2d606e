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
    void init();
    // `book` is its name in the player's record.
    void read(const SpeedUpTarget& target, const std::string& book);

    // A book has done its work.
    engine::Signal<> shortened;

 private:
    void response_update_cd(const Value& answer);

    engine::Registration answer_;
};
