/*
 * Shows what a stay in the study room has taught somebody and lets the bar grow from the old
 * progress to the new. asked stores the result and draws the start, then a timer calls grow, which
 * draws each step through show. When the window goes, its destructor sends the member on. An empty
 * member id in result_ means that nobody is left to look after, and grow and the destructor both
 * go by it.
 */
#include "ui/staff/study_over_view.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/config/dialog_id.h"
#include "app/staff/staff_roster.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/interfaces.h"
#include "ui/staff/skill_signs.h"
#include "ui/staff/staff_facts.h"

using engine::Label;
using engine::widget;

namespace {
constexpr double before_it_grows = 0.5, growing_seconds = 1.5, a_frame = 0.02;
}

StudyOverView::StudyOverView(engine::Panel& window) : window_(window) {
    widget<engine::Button>(window, "again").onClick([this] { again(); });
    widget<engine::Button>(window, "finish").onClick([] { closeWindow(DialogId::study_over); });
    // Runs from the start, even before asked has brought a result; grow returns at once until
    // then.
    window.every(a_frame, [this] { grow(); });
}

StudyOverView::~StudyOverView() {
    auto* const people = Services::get<StaffActions>();
    if (!people || result_.place.member_id.empty()) return;
    // This is reached however the window closes: a study that was stopped puts the member in the
    // player's hand, a finished one lets the member leave the room.
    if (result_.stopped) {
        people->pickUp(result_.place.member_id);
    } else {
        people->leaveStudyRoom(result_.place.member_id);
    }
}

void StudyOverView::asked(const std::any& extra1, const std::any&) {
    const auto* const result = std::any_cast<StudyResult>(&extra1);
    const auto* const member = result ? StaffRoster::getInstance().find(result->place.member_id) : nullptr;
    const auto* const trade = result ? RoomTypeRow::get(result->room_type) : nullptr;
    // Closes before result_ is set, so the destructor does nothing for a result that can't be
    // shown.
    if (!member || !trade) return closeWindow(DialogId::study_over);
    result_ = *result;
    gain_ = usefulStudy(result_.room_type, result_.before, studyExperience(result_.speed, result_.seconds));
    // Set before the first show, which would otherwise take the old level for a new one and make
    // it jump.
    level_ = result_.before.level;
    begun_ = engine::clock().now() + before_it_grows;
    constexpr int what_it_learned = 609137;
    const std::string trade_name(getlang(trade->name));
    widget<engine::Sprite>(window_, "portrait").setImage(portraitOf(*member));
    widget<engine::Sprite>(window_, "icon").setImage(skillPicture(result_.room_type));
    widget<Label>(window_, "trade").setText(trade_name);
    widget<Label>(window_, "gain").setText("+" + formatNumber(gain_));
    widget<Label>(window_, "words").setText(fillText(what_it_learned, member->name(), trade_name, gain_));
    show(result_.before);
    window_.arrange();
}

void StudyOverView::grow() {
    if (result_.place.member_id.empty() || !begun_ || engine::clock().now() < begun_) return;
    // Stops at 1, so the last step shows the whole gain. With a gain of 300, half of it, 150, is
    // shown after 0.75 seconds.
    const double part = std::min(1.0, (engine::clock().now() - begun_) / growing_seconds);
    const int counted = static_cast<int>(part * gain_);
    // Worked out from the old progress each time and not from the step before, so rounding doesn't
    // add up.
    show(withStudy(result_.room_type, result_.before, counted));
    window_.arrange();
    // 0 marks the growing as over, and later calls return early.
    if (part >= 1) begun_ = 0;
}

void StudyOverView::show(const SkillProgress& progress) {
    showStudy(window_, result_.room_type, progress.level, progress.exp);
    auto& level = widget<Label>(window_, "level");
    level.setVisible(progress.level > 0);
    level.setText(std::to_string(progress.level));
    // Jumps only when the level differs from the one shown last: up in 0.15 seconds and back in
    // 0.35.
    if (std::exchange(level_, progress.level) != progress.level)
        level.run(sequence(engine::scaleTo(0.15, 1.8f), engine::scaleTo(0.35, 1)));
}

// In the same room, and the same trade.
void StudyOverView::again() {
    // Empties result_ first, so the destructor won't send away the member who is picked up here.
    // The copy also outlives this window, should opening the next one close it.
    const StudyResult last = std::exchange(result_, {});
    if (auto* const people = Services::get<StaffActions>()) people->pickUp(last.place.member_id);
    openWindow(DialogId::study, last.place, last.room_type);
}
