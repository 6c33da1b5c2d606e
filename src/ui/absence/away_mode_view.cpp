/*
 * Runs the window's switch for the hospital's work in the player's absence, and tells how long the
 * patients left would last. A change of the box is only passed to OfflineRewards; the window
 * redraws when mode_changed comes back, so it shows the mode held there. The patient figures
 * depend on PatientQuota instead and have a listener of their own.
 */
#include "ui/absence/away_mode_view.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/progress/offline_rewards.h"
#include "app/progress/patient_quota.h"
#include "app/progress/untried_cure.h"
#include "app/records/patient_limit.h"
#include "data/day.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/patients/disease_facts.h"

using engine::Label;
using engine::widget;

namespace {

constexpr int on_words = 609107, off_words = 609106, still_today = 609105, lasts_for = 609103;

}  // namespace

AwayModeView::AwayModeView(engine::Panel& window) : window_(window) {
    listening_ = OfflineRewards::getInstance().mode_changed.listen([this] { show(); });
    widget<engine::CheckBox>(window, "mode").onChange([](bool on) {
        OfflineRewards::getInstance().goOn(on);
    });
    const auto show_left = [&window] {
        const int left = std::max(0, app().record<PatientLimit>().left);
        // The time is left * day / cap, rounded up: with 10 patients left and a cap of 48 a day,
        // 18000 seconds or 5 hours. A level without a row gives 0 seconds, and the text stays
        // empty.
        const auto* const flow = PatientFlowRow::of(HospitalInfo::getInstance().getLevel());
        constexpr long long day = seconds_a_day, hour = 3600, minute = 60;
        widget<Label>(window, "patients").setText(fillText(still_today, left));
        // Nobody plans a night by the minute.
        const long long seconds = flow ? (1LL * left * day + flow->cap - 1) / flow->cap : 0;
        // Rounds to the nearest minute below an hour, and to the nearest hour from there on: 5400
        // seconds become 7200.
        const long long unit = seconds < hour ? minute : hour;
        widget<Label>(window, "lasts")
            .setText(seconds ? fillText(lasts_for, formatTime((seconds + unit / 2) / unit * unit)) : "");
    };
    show_left();
    // The lambda refers to the window, so the registration is handed to that window.
    window.own(PatientQuota::getInstance().changed.listen(show_left));
    show();
}

void AwayModeView::show() {
    const bool is_on = OfflineRewards::getInstance().goesOn();
    widget<engine::CheckBox>(window_, "mode").setSelected(is_on);
    widget<Label>(window_, "state").setText(getlang(is_on ? on_words : off_words));
    auto& picture = widget<engine::Sprite>(window_, "picture");
    // show() runs again at a change of mode, and a loop still running would go on over the still
    // picture or beside a second loop.
    picture.stopActions();
    if (is_on)
        picture.run(engine::loop("offline/jxz", 1.0 / 12));
    else
        picture.setImage("offline/offline_off.png");
    const auto* const untried = untriedCure();
    window_.find("untried")->setVisible(untried);
    window_.find("how")->setVisible(!untried);
    if (untried) {
        widget<engine::Sprite>(window_, "portrait").setImage(portraitOf(untried->id));
        widget<Label>(window_, "words").setText(askToCure(*untried));
    }
    // Texts and visibility have changed above, so the arranging comes last.
    window_.arrange();
}
