/*
 * Counts a displayed number towards its value tick by tick, leaving out what Uncounted still holds
 * back for the item. set() jumps, roll() works out start, target and step, and both hand over to
 * go(), whose timer calls tick() until the number shown equals value_. As value_ includes what is
 * held back, the timer keeps looking until that has been counted too.
 */
#include "ui/hud/rolling_number.h"

#include <algorithm>
#include <cstdlib>
#include <string>

#include "app/views/uncounted.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"

namespace {
constexpr double slow = 0.1, fast = 0.02;
}  // namespace

RollingNumber::RollingNumber(engine::Label& label, int item) : label_(label), item_(item) {}

std::int64_t RollingNumber::counted() const {
    return std::max<std::int64_t>(value_ - Uncounted::getInstance().of(item_), 0);
}

void RollingNumber::set(std::int64_t value) {
    value_ = value;
    reached_ = target_ = counted();
    show();
    go(fast);
}

void RollingNumber::roll(std::int64_t from, std::int64_t to, bool glimpse) {
    auto& uncounted = Uncounted::getInstance();
    if (to < from && to < uncounted.of(item_)) uncounted.forget(item_);
    // What sets out before the news of it comes was never counted.
    const std::int64_t shown = to > from ? std::min(reached_, from) : 0;
    // counted() reads value_, so the old value has to stand here until reached_ is worked out.
    value_ = from;
    reached_ = std::max(counted(), shown);
    // From 500 to 300 with nothing held back, it starts at 500, aims at 300 and loses 20 a tick.
    // For a gain the target is the start itself: a tick that finds more counted calls grows and
    // sets the real step.
    target_ = std::max<std::int64_t>(reached_ - std::max<std::int64_t>(from - to, 0), 0);
    value_ = to;
    step_ = stepTo(target_);
    const std::int64_t begins = reached_;
    if (glimpse) reached_ = std::max(reached_, counted());
    show();
    reached_ = begins;
    go(to - from < 10 ? slow : fast);
}

void RollingNumber::go(double tick_seconds) {
    ticking_.end();
    if (reached_ != value_) ticking_ = engine::scheduler().every(tick_seconds, [this] { tick(); });
}

void RollingNumber::tick() {
    // Nothing is taken back that was counted before one knew that it was still on its way.
    const std::int64_t now = std::clamp(counted(), std::min(target_, value_), value_);
    if (now != target_) {
        if (now > target_ && grows) grows();
        target_ = now;
        step_ = stepTo(now);
    }
    reached_ += step_;
    if (step_ > 0 ? reached_ >= target_ : reached_ <= target_) reached_ = target_;
    show();
    if (reached_ == value_) ticking_.end();
}

// A tenth of the way, at least 1. 25 away gives steps of 2, and tick() cuts the thirteenth, which
// would overshoot, to the target.
std::int64_t RollingNumber::stepTo(std::int64_t target) const {
    return std::max<std::int64_t>(std::abs(target - reached_) / 10, 1) * (target > reached_ ? 1 : -1);
}

void RollingNumber::show() {
    if (label_) label_->setText(formatNumber(reached_));
}
