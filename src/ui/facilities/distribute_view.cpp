/*
 * Lets the player give stored experience to staff by holding a button. press() sets a first
 * portion, tick() lets it grow, and release() sends the whole amount in one request; until then
 * showHold() only previews the result. The members' real figures change on screen when the safes
 * report what was distributed. held_, counter_ and ticker_ describe the one hold that can be going
 * on, and rows_ finds the row of a member by id.
 */
#include "ui/facilities/distribute_view.h"

#include <algorithm>
#include <utility>

#include "app/staff/staff_roster.h"
#include "app/views/toast_tips.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/scroll.h"
#include "ui/staff/skill_signs.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/keep_up.h"

using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/archives_2_ui.layout";
constexpr int kinds = 3, has_learned_all = 631526;
constexpr double tick_seconds = 0.2;

std::int64_t stored() {
    return Safes::getInstance().info(Safe::cabinet).Filled;
}

const RosterMember* find(const std::string& member_id) {
    return StaffRoster::getInstance().find(member_id);
}

// A tenth of what leads to the next star.
std::int64_t stepOf(const RosterMember& member) {
    // Rounded up, so that a small requirement still gives a step of at least 1: 95 gives 10, and 1
    // gives 1.
    return (starRow(member.star).exp + 9) / 10;
}

long long toNextStar(const RosterMember& member) {
    return starRow(member.star).exp - member.exp;
}

// How much of it has to be given: it may be worth more to the member.
std::int64_t missingTo(const RosterMember& member) {
    // Scales the need by how much a lesson of that size is worth, rounding up so the star isn't
    // missed by a fraction. If 100 are missing and 100 given count as 150, then (10000 + 149) /
    // 150 asks for 67. The lower bound of 1 keeps the division from failing.
    const long long missing = toNextStar(member), worth = std::max(1LL, lessonWorth(missing));
    return (missing * missing + worth - 1) / worth;
}

// Over somebody's portrait, unless it shines already.
void shine(Panel& row, const char* sheet, double frame_seconds) {
    auto& place = widget<Panel>(row, "face");
    if (place.find(sheet)) return;
    auto& light = addFlash(place, std::string("donateandexp/") + sheet, frame_seconds);
    place.setSpot(light, {.free = true});
    light.setName(sheet);
    light.setPosition({place.size().width / 2, place.size().height / 2});
}

void sparkle(Panel& row, int speed) {
    // A higher speed shortens the frames: 0.1 seconds at speed 0, 0.05 at speed 1.
    shine(row, "donatebox_exp", 0.1 / (speed + 1));
}

}  // namespace

DistributeView::DistributeView(Panel& window)
    : window_(window), tabs_(window, "tab", kinds, [this](int type) { selectTab(type); }) {
    auto& safes = Safes::getInstance();
    listening_.push_back(safes.changed.listen([this](Safe safe) {
        if (safe == Safe::cabinet) showHold();
    }));
    listening_.push_back(safes.distributed.listen([this](const auto& news) { updateAfterDistribute(news); }));
    selectTab(1);
    keepUp(window, [this] {
        auto& list = widget<engine::List>(window_, "members");
        // selectTab() builds the list anew and scrolls to the top, so the place is noted before
        // and restored after.
        const engine::Point where = list.scrolled();
        selectTab(type_);
        list.scrollTo(where);
    });
}

// Whoever has the fewest stars comes first: experience helps them most.
void DistributeView::selectTab(int type) {
    // Any hold is settled first, while its row still exists; what has been counted so far is sent
    // and not lost.
    release();
    type_ = type;
    tabs_.show(type);
    rows_.clear();
    auto& list = widget<engine::List>(window_, "members");
    list.clear();
    auto members = StaffRoster::getInstance().getMemberListByType(type);
    std::ranges::reverse(members);
    for (const auto* const member : members) {
        auto& row = static_cast<Panel&>(list.addItem(engine::makeFromLayout(layout, "pupil")));
        rows_[member->id] = row;
        showRow(row, *member);
        // The callback keeps the id and not the pointer, and press() looks the member up again,
        // since the roster may have changed by then.
        widget<Panel>(row, "plus").onTouch([this, id = member->id](const engine::Touch& touch) {
            if (touch.began()) press(id);
            // A finger that goes on to drag the list gives nothing.
            if (touch.cancelled() && !ticked_) counter_ = 0;
            if (touch.ended() || touch.cancelled()) release();
            return true;
        });
    }
    list.arrange();
    list.scrollTo({0, 0});
    window_.find("nobody")->setVisible(members.empty());
    showHold();
}

void DistributeView::showRow(Panel& row, const RosterMember& member) {
    widget<Sprite>(row, "portrait").setImage(portraitOf(member));
    showName(widget<Label>(row, "name"), member);
    showFigures(row, member);
    showSkillSigns(row, member);
    showStar(row, member);
    widget<Sprite>(row, "can_learn").setGray(member.star >= top_star);
}

// --- While the button is held

void DistributeView::press(const std::string& member_id) {
    const auto* const member = find(member_id);
    if (!member) return;
    if (member->star >= top_star) return toast(has_learned_all);
    held_ = member_id;
    ticked_ = false;
    // The first portion counts at once, so a short tap gives a step, or whatever is left if that
    // is less.
    counter_ = std::min(stepOf(*member), stored());
    ticker_ = engine::scheduler().every(tick_seconds, [this] { tick(); });
    showHold();
}

// No more than there is, and no more than the next star takes.
void DistributeView::tick() {
    const auto* const member = find(held_);
    if (!member) return release();
    const std::int64_t missing = missingTo(*member), step = stepOf(*member);
    ticked_ = true;
    counter_ += step;
    // With a step of 10, 35 stored and 100 missing, the count goes 10, 20, 30 and then stops at
    // 35. The ticker ends there, but nothing is sent until the finger lifts.
    if (counter_ >= std::min(stored(), missing)) {
        counter_ = std::min(stored(), missing);
        ticker_.end();
    }
    if (auto& row = rows_[held_]; row && counter_ > step) sparkle(*row, 1);
    showHold();
}

void DistributeView::release() {
    // The hold is cleared before anything else, so a second release, such as the end of a touch
    // after the tab has changed, finds nobody and sends nothing.
    const std::string member_id = std::exchange(held_, {});
    const std::int64_t amount = std::exchange(counter_, 0);
    ticker_.end();
    if (member_id.empty()) return;
    const auto* const member = find(member_id);
    const auto row = rows_[member_id];
    // Nothing is given, so the star goes back from the preview to the member's real figures.
    if (member && row && amount <= 0) showStar(*row, *member);
    if (amount <= 0) return;
    // A hold that went beyond one step has sparkled in tick() already; a short tap gets its slower
    // light here.
    if (member && row && amount <= stepOf(*member)) sparkle(*row, 0);
    Safes::getInstance().requestDistributeExp(member_id, amount);
}

void DistributeView::showHold() {
    widget<Label>(window_, "stored").setText(formatNumber(std::max<std::int64_t>(0, stored() - counter_)));
    const auto* const member = find(held_);
    if (const auto row = rows_.find(held_); member && row != rows_.end() && row->second) {
        // The preview works on a copy, so the roster stays untouched. The gain is capped at the
        // next star, because the worth of what is given may exceed what is missing.
        RosterMember after = *member;
        after.exp += std::min(lessonWorth(counter_), toNextStar(*member));
        showStar(*row->second, after);
    }
    window_.arrange();
}

void DistributeView::updateAfterDistribute(const Safes::Distributed& news) {
    const auto* const member = find(news.member_id);
    const auto row = rows_.find(news.member_id);
    // The answer may arrive after the player has turned to another tab; without a row there is
    // nothing to update.
    if (!member || row == rows_.end() || !row->second) return;
    showRow(*row->second, *member);
    if (news.upgraded) shine(*row->second, "staff_levelup", 0.1);
    window_.arrange();
}
