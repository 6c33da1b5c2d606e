#include "ui/windows/two_taps.h"

#include <memory>
#include <utility>

#include "app/agreement.h"
#include "app/prices/paying.h"
#include "app/views/second_tap.h"
#include "engine/widgets/button.h"

void onSecondTap(engine::Button& button, std::function<void()> action) {
    // Every click calls a copy of its function: what it remembers is kept outside.
    button.onClick([action = std::move(action), tap = std::make_shared<SecondTap>()] {
        // Whoever can't pay isn't asked whether they want to.
        if (hasAgreed() && !hasGems(agreedPrice().gems)) return;
        if (tap->on()) action();
    });
}
