#include "app/views/second_tap.h"

#include <utility>

#include "app/views/toast_tips.h"
#include "data/lang.h"

namespace {
constexpr int tap_again = 502615;
}

bool SecondTap::on(int thing) {
    auto& tips = ToastTips::getInstance();
    const bool confirmed = std::exchange(tapped_, thing) == thing;
    if (confirmed) {
        tips.CleanNow();
    } else {
        tips.AddItem(getlang(tap_again));
    }
    return confirmed;
}
