/*
 * Fills bars that consist of several coloured ones lying in one panel: all get the same
 * percentage, and only the one whose colour fits is visible.
 */
#include "ui/windows/state_bar.h"

#include <algorithm>
#include <string>

#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"

void showState(engine::Panel& bar, int value, int most) {
    // A most of 0 is divided as 1, so 0 of 0 is 0 %. 72 of 120 is exactly 60 % and still "good".
    const float percent = 100.f * static_cast<float>(value) / static_cast<float>(std::max(most, 1));
    const std::string_view shown = percent >= 60 ? "good" : percent >= 30 ? "low" : "bad";
    for (const char* colour : {"good", "low", "bad"}) {
        auto& one = engine::widget<engine::Bar>(bar, colour);
        one.setVisible(shown == colour);
        one.setPercent(percent);
    }
    engine::widget<engine::Label>(bar, "words").setText(formatNumber(value) + "/" + formatNumber(most));
    bar.arrange();
}

void showProgress(engine::Panel& bar, const Tally& tally) {
    for (const char* colour : {"under_way", "reached"}) {
        auto& one = engine::widget<engine::Bar>(bar, colour);
        // Both sides are yes or no: a full tally shows "reached", any other "under_way".
        one.setVisible(tally.isFull() == (one.name() == "reached"));
        one.setPercent(tally.percent());
    }
    engine::widget<engine::Label>(bar, "fraction").setText(tally.words());
    bar.arrange();
}
