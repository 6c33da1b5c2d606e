#pragma once

#include <cstdint>
#include <vector>

#include "engine/registration.h"
#include "framework/session.h"

// Word gets round of what a hospital wants to cure. An illness grows rarer with each level, and a quest or a
// goal that asks for dozens would stand for weeks: now and then somebody has it who comes beside the ordinary
// patients.
class SoughtPatients : public SessionModule<SoughtPatients> {
 public:
    void begin();

 private:
    void look();

    // When the last one came.
    std::int64_t last_ = 0;
    engine::Registration ticking_;
};
