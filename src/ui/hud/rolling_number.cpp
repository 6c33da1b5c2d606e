#include "ui/hud/rolling_number.h"

#include <algorithm>
#include <cstdlib>
#include <string>

#include "data/utils.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"

namespace {
// As long as coins fly.
constexpr double slow = 0.1, fast = 0.05;
}  // namespace

RollingNumber::RollingNumber(engine::Label& label) : label_(label) {}

void RollingNumber::set(std::int64_t value) {
    ticking_.end();
    show(value);
}

void RollingNumber::roll(std::int64_t from, std::int64_t to, bool glimpse) {
    // Many fees in a row are one long run.
    const bool goes_on = ticking_ && target_ == from;
    if (!goes_on) {
        set(glimpse ? to : from);
        reached_ = from;
    }
    if (from == to) return;
    target_ = to;
    step_ = std::max<std::int64_t>(std::abs(to - reached_) / 10, 1) * (to > reached_ ? 1 : -1);
    ticking_ = engine::scheduler().every(to - from < 10 ? slow : fast, [this] { tick(); });
}

void RollingNumber::tick() {
    reached_ += step_;
    const bool there = step_ > 0 ? reached_ >= target_ : reached_ <= target_;
    if (there) return set(target_);
    show(reached_);
}

void RollingNumber::show(std::int64_t value) {
    if (label_) label_->setText(formatNumber(value));
}
