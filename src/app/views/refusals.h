#pragma once

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"

// Why the server hasn't done what it was asked for, as the player reads it. It comes right after the answer,
// and takes the place of whatever the answer's own listener has said about it.
class Refusals : public SessionModule<Refusals> {
 public:
    void begin();

    // By the text that tells why.
    engine::Signal<int> told;

    // How many there were, also of those that nobody gives a reason for, and of what the server was never
    // asked for.
    int number() const { return number_; }
    void count() { ++number_; }

 private:
    int number_ = 0;
    engine::Registration listening_;
};
