#include "app/views/second_tap.h"

#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "engine/clock.h"
#include "engine/engine.h"

namespace {
constexpr int tap_again = 502615;
// Nobody has read the question sooner, and later it isn't on the screen any more.
constexpr double read_after = 0.45, forgotten_after = 5;
}  // namespace

bool SecondTap::on(int thing) {
    const double now = engine::clock().now(), since = now - asked_;
    const bool is_asked = tapped_ == thing && since < forgotten_after;
    if (is_asked && since >= read_after) {
        tapped_.reset();
        ToastTips::getInstance().cleanNow();
        return true;
    }
    if (!is_asked) asked_ = now;
    tapped_ = thing;
    ToastTips::getInstance().addAboveTap(getlang(tap_again));
    return false;
}
