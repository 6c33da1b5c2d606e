#include "ui/shell/two_taps.h"

#include <memory>
#include <utility>

#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "engine/widgets/button.h"

namespace {
constexpr int tap_again = 502615;
}

void onSecondTap(engine::Button& button, std::function<void()> action) {
    // Every click calls a copy of its function: what it remembers is kept outside.
    button.onClick([action = std::move(action), armed = std::make_shared<bool>(false)] {
        *armed = !*armed;
        if (*armed) return ToastTips::getInstance().AddItem(getlang(tap_again));
        action();
    });
}
