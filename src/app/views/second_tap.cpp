#include "app/views/second_tap.h"

#include <utility>

#include "app/views/toast_tips.h"
#include "data/lang.h"

namespace {
constexpr int tap_again = 502615;
}

bool SecondTap::on(int thing) {
    if (std::exchange(tapped_, thing) == thing) return true;
    ToastTips::getInstance().AddItem(getlang(tap_again));
    return false;
}
