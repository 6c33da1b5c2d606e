/*
 * Shows how many patients are still to come and what the day has brought so far. The figures come
 * from the PatientLimit record; the view asks PatientQuota for fresh ones on opening and at
 * intervals, and redraws when the quota reports a change. The clock runs on a timer of its own
 * between those redraws. The button for more patients opens a MorePatientsPanel that this view
 * owns.
 */
#include "ui/patients/patient_limit_view.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "app/app.h"
#include "app/progress/better_rooms.h"
#include "app/progress/patient_quota.h"
#include "app/records/patient_limit.h"
#include "app/views/goods.h"
#include "app/views/ink.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "ui/windows/figures.h"
#include "ui/windows/keep_up.h"

using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr double asks_again = 5;

constexpr const char* nothing_yet = "–";

// An experience of 0 means nothing was learned yet and gives a dash instead of a number.
std::string learnedThen(std::int64_t experience) {
    return experience ? shortNumber(experience) : nothing_yet;
}

// Whether yesterday's choices have paid off: the first few cures don't tell.
void showChange(Label& change, const PatientLimit& today) {
    constexpr int enough_cures = 30, today_words = 697877;
    // Both amounts must be above 0; for yesterday's this also keeps the division below from
    // dividing by zero.
    change.setVisible(today.cured >= enough_cures && today.learned > 0 && today.learned_yesterday > 0);
    if (!change.visible()) return;
    const double times = static_cast<double>(today.learned) / static_cast<double>(today.learned_yesterday);
    // Learning 120 after 100 yesterday gives 1.2 and so 20 percent; 80 gives -20, in the colour
    // for a lack.
    const auto percent = std::lround(100 * (times - 1));
    change.setText(std::string(getlang(today_words)) + " " + changeText(static_cast<double>(percent)));
    change.setColor(percent < 0 ? ink::lack : ink::gain);
}

}  // namespace

PatientLimitView::PatientLimitView(Panel& window) : window_(window) {
    listening_ = PatientQuota::getInstance().changed.listen([this] { refreshUi(); });
    // A cure teaches more with each level of the hospital.
    keepUp(window, [this] { refreshUi(); });
    widget<engine::Button>(window, "add").onClick([this] {
        // Laid over the window's parent, not inside the window. Assigning a new panel destroys the
        // previous one, which takes its popup along.
        offers_ = std::make_unique<MorePatientsPanel>(*window_.parent());
    });
    // What the day has brought, only the server counts, and it goes on meanwhile.
    PatientQuota::getInstance().ask();
    window.every(asks_again, [] { PatientQuota::getInstance().ask(); });
    window.every(1, [this] { countDown(); });
    // Draws what the record holds already, without waiting for the answer to ask().
    refreshUi();
}

void PatientLimitView::refreshUi() {
    const auto& today = app().record<PatientLimit>();
    // Visitors are those whose stay has ended, however it went; those still in the hospital aren't
    // counted.
    const int left = std::max(0, today.left),
              visitors = today.cured + today.died + today.sent_away + today.unhelped;
    const auto show = [this](const char* figure, std::string text) {
        widget<Label>(widget<Panel>(window_, figure), "value").setText(text);
    };
    widget<Label>(window_, "left").setText(std::to_string(left));
    show("visitors", formatNumber(visitors));
    show("cured", formatNumber(today.cured));
    // Before the first visitor there is no share to work out.
    show("rate", visitors ? shareOf(today.cured, visitors) : nothing_yet);
    widget<engine::Sprite>(window_, "mood").setImage(readerOf(today.cured, visitors));
    show("income", formatNumber(today.money));
    show("yesterday", learnedThen(today.learned_yesterday));
    show("today", learnedThen(today.learned));
    show("now", learnedThen(std::llround(learnedNow())));
    showChange(widget<Label>(window_, "change"), today);
    // The largest of the three is the whole, so the bar never passes 100: 12 left with a max of 10
    // gives 12 of 12. The 1 avoids dividing by zero when both are 0.
    widget<engine::Bar>(window_, "share")
        .setPercent(100.f * static_cast<float>(left) / static_cast<float>(std::max({today.max, left, 1})));
    countDown();
    window_.arrange();
}

// Kept apart from refreshUi(), so that the timer rewrites only the clock.
void PatientLimitView::countDown() {
    widget<Label>(window_, "clock").setText(clockText(PatientQuota::getInstance().secondsLeft()));
}
