#include "app/views/second_tap.h"

#include <utility>

#include "app/views/toast_tips.h"
#include "data/lang.h"

namespace {
constexpr int tap_again = 502615;
}

bool SecondTap::on(int thing) {
    const bool confirmed = std::exchange(tapped_, thing) == thing;
    if (confirmed) {
        ToastTips::getInstance().CleanNow();
    } else {
        ToastTips::getInstance().AddAboveTap(getlang(tap_again));
    }
    return confirmed;
}
