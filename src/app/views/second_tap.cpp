#include "app/views/second_tap.h"

#include "app/views/toast_tips.h"
#include "data/lang.h"

namespace {
constexpr int tap_again = 502615;
}

bool SecondTap::on(int thing) {
    if (tapped_ == thing) {
        tapped_.reset();
        ToastTips::getInstance().CleanNow();
        return true;
    }
    tapped_ = thing;
    ToastTips::getInstance().AddAboveTap(getlang(tap_again));
    return false;
}
