#include "ui/hud/rolling_number.h"

#include <algorithm>
#include <cstdlib>
#include <string>

#include "data/utils.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"

namespace {
constexpr double slow = 0.1, fast = 0.02;
}  // namespace

RollingNumber::RollingNumber(engine::Label& label) : label_(label) {}

void RollingNumber::set(std::int64_t value) {
    ticking_.end();
    show(value);
}

void RollingNumber::roll(std::int64_t from, std::int64_t to, bool glimpse) {
    set(glimpse && engine::clock().now() >= held_until_ ? to : from);
    if (from == to) return;
    reached_ = from;
    target_ = to;
    step_ = std::max<std::int64_t>(std::abs(to - from) / 10, 1) * (to > from ? 1 : -1);
    ticking_ = engine::scheduler().every(to - from < 10 ? slow : fast, [this] { tick(); });
}

void RollingNumber::hold(double seconds) {
    held_until_ = engine::clock().now() + seconds;
    if (ticking_) show(reached_);
}

void RollingNumber::tick() {
    if (engine::clock().now() < held_until_) return;
    reached_ += step_;
    const bool there = step_ > 0 ? reached_ >= target_ : reached_ <= target_;
    if (there) return set(target_);
    show(reached_);
}

void RollingNumber::show(std::int64_t value) {
    if (label_) label_->setText(formatNumber(value));
}
