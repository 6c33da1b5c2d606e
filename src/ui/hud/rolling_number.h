#pragma once

#include <cstdint>
#include <functional>

#include "engine/node.h"
#include "engine/registration.h"

namespace engine {
class Label;
}

// A number on the screen that rolls to its new value. A few more are counted one by one, many go by in a
// moment; a loss takes its time. Of an item, what is still on its way isn't counted.
class RollingNumber {
 public:
    explicit RollingNumber(engine::Label& label, int item = 0);

    // At once.
    void set(std::int64_t value);
    // Until the first step, the old value is seen; or the new one, as a glimpse of what is coming.
    void roll(std::int64_t from, std::int64_t to, bool glimpse = false);
    // As far as it has come: what was only a glimpse has turned out to be on its way.
    void show();
    // It begins to grow.
    std::function<void()> grows;

 private:
    void go(double tick_seconds);
    void tick();
    // What of its value has arrived.
    std::int64_t counted() const;
    std::int64_t stepTo(std::int64_t target) const;

    engine::Handle<engine::Label> label_;
    const int item_;
    std::int64_t value_ = 0, reached_ = 0, target_ = 0, step_ = 0;
    engine::Registration ticking_;
};
