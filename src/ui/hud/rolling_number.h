#pragma once

#include <cstdint>

#include "engine/node.h"
#include "engine/registration.h"

namespace engine {
class Label;
}

// A number on the screen that rolls to its new value. A few more are counted one by one, many go by in a
// moment; a loss takes its time.
class RollingNumber {
 public:
    explicit RollingNumber(engine::Label& label);

    // At once.
    void set(std::int64_t value);
    // Until the first step, the old value is seen; or the new one, as a glimpse of what is coming.
    void roll(std::int64_t from, std::int64_t to, bool glimpse = false);
    // What it rolls to is still on the way, for so many seconds, and nothing of it is seen before.
    void hold(double seconds);

 private:
    void tick();
    void show(std::int64_t value);

    engine::Handle<engine::Label> label_;
    std::int64_t reached_ = 0, target_ = 0, step_ = 0;
    double held_until_ = 0;
    engine::Registration ticking_;
};
