#include "ui/windows/two_taps.h"

#include <memory>
#include <utility>

#include "app/views/second_tap.h"
#include "engine/widgets/button.h"

void onSecondTap(engine::Button& button, std::function<void()> action) {
    // Every click calls a copy of its function: what it remembers is kept outside.
    button.onClick([action = std::move(action), tap = std::make_shared<SecondTap>()] {
        if (tap->on()) action();
    });
}
