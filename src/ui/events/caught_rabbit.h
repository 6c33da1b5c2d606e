#pragma once

#include "engine/registration.h"
#include "framework/session.h"

// The player was quick enough: what egg the rabbit had, and the way to the shop for it.
class CaughtRabbit : public SessionModule<CaughtRabbit> {
 public:
    void begin();
    // Red, green, blue or yellow, from 1.
    void show(int colour);

 private:
    engine::Registration caught_;
};
