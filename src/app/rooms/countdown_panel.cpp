/*
 * Counts down to a fixed moment and hands the player's wishes to the callback. updateCountdown
 * sets that moment, and from then on a tick each second redraws the time and the bar and reports
 * Command::finished once nothing is left. Apart from that, each frame moves the inner panel_ down
 * when something lies over it, while the node itself stays where its owner put it. The skip button
 * calls back directly, cancel only after a question.
 */
#include "app/rooms/countdown_panel.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "app/controls/confirm_boxes.h"
#include "app/hospital_info.h"
#include "app/views/free_place.h"
#include "app/views/offer_unless.h"
#include "app/views/open_while.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/tap.h"

using namespace engine;

namespace {

constexpr int really_cancel = 600011, stop_it = 609143;
// From the time to its buttons, and what these need of the screen above it.
constexpr float apart = 70, needed = 150;

// The bar needs the length of the whole work, but the caller knows only what is left of it. Where
// the tables give no time, the rest counts as the whole, and the bar begins empty.
int wholeTime(CountdownKind kind, int room_type, int room_level, int left) {
    const int seconds = kind == CountdownKind::build
                            ? buildTime(room_type)
                            : upgradeTime(room_type, room_level, HospitalInfo::getInstance().getLevel());
    return seconds > 0 ? seconds : left;
}

}  // namespace

CountdownPanel::CountdownPanel(CountdownKind kind, int seconds, int room_type, int room_level,
                               std::function<void(Command)> callback)
    : room_type_(room_type),
      all_time_(wholeTime(kind, room_type, room_level, seconds)),
      callback_(std::move(callback)),
      panel_(loadLayout(*this, "ui/ui/cd_progress_big.layout")) {
    setSize(panel_.size());
    setAnchor({0.5f, 0});
    panel_.setPosition({size().width / 2, size().height / 2});
    // The map can be dragged from here too.
    setSwallowsTouches(false);
    onTap(*this, [this] { tapped(); });
    auto& buttons = widget<Panel>(panel_, "buttons");
    buttons.setTouchEnabled(true);
    buttons.onEscape([this] { setPanelVisible(false); });
    widget<Sprite>(panel_, "icon").setImage("cdbar/cdicon_" + std::to_string(room_type) + ".png");
    widget<Button>(panel_, "skip").onClick([this] { callback_(Command::skip); });
    auto& cancel = widget<Button>(panel_, "cancel");
    cancel.onClick([this] { checkCancel(); });
    // Whoever studies or lies in intensive care keeps the room.
    constexpr int goes_on = 698043;
    offerUnless(cancel, room_type_ == study_room || room_type_ == care_room ? goes_on : 0);
    // Sets end_time_ and fills the time and the bar at once, so that the panel doesn't wait for
    // its first tick.
    updateCountdown(seconds);
}

int CountdownPanel::getSecondsLeft() const {
    // Rounded up, so 0.2 seconds still read as 1, and 0 comes only when the moment is reached.
    // After it the result stays 0.
    return static_cast<int>(std::ceil(std::max(0.0, end_time_ - engine::clock().date())));
}

void CountdownPanel::updateCountdown(int seconds) {
    // The end is kept instead of a number that is counted down, so a late or missed tick doesn't
    // make the countdown longer.
    end_time_ = engine::clock().date() + seconds;
    show();
}

void CountdownPanel::show() {
    const int left = getSecondsLeft();
    widget<Label>(panel_, "time").setText(clockText(left));
    // With 600 seconds in all and 150 left, done is 0.75 and the bar stands at 75. A whole time of
    // 0 would divide by zero and counts as done.
    const float done = all_time_ > 0 ? 1 - static_cast<float>(left) / static_cast<float>(all_time_) : 1;
    widget<Bar>(panel_, "done").setPercent(100 * done);
    panel_.arrange();
}

void CountdownPanel::tapped() {
    if (stands_still_) return;
    setPanelVisible(!widget<Panel>(panel_, "buttons").visible());
}

void CountdownPanel::setPanelVisible(bool visible) {
    auto& buttons = widget<Panel>(panel_, "buttons");
    // Place and animation are settled only when the buttons open; showing them again while they
    // are open changes nothing.
    if (visible && !buttons.visible()) {
        // On a stage 640 high with the panel's upper edge at 520, 120 are left above. That is less
        // than needed, so the buttons go below the time.
        const float above = engine::stage().size().height - panel_.toScreen({0, panel_.size().height}).y;
        panel_.setSpot(buttons, above < needed ? Spot{.vertical = Spot::Edge::low, .offset = {0, -apart}}
                                               : Spot{.vertical = Spot::Edge::high, .offset = {0, apart}});
        panel_.arrange();
        buttons.setScale(0.7f);
        buttons.run(scaleTo(0.15, 1).eased(Ease::backOut));
    }
    buttons.setVisible(visible);
}

void CountdownPanel::entered() {
    every(1, [this] { tickerUpdate(); });
    everyFrame([this](double) { standClear(); });
}

// The numbers along the upper edge, or the board of a contest, may lie over it: then it stands lower on its
// site, or below one that is so small that it would hide the builder.
void CountdownPanel::standClear() {
    constexpr float lowest = 130, small = 130, over_builder = 8;
    // Measured on the node and not on panel_, which is what gets moved: otherwise each frame would
    // react to its own last shift.
    const Point low = toScreen({}), high = toScreen({0, size().height});
    const float zoom = (high.y - low.y) / size().height;
    const Rect free = roomOverMap();
    const float top = std::min(free.y + free.height, ToastTips::getInstance().ceiling());
    // Screen units become the panel's own: with 20 covered on the screen at a zoom of 0.5, it goes
    // down by 40. The clamp below keeps it in place when nothing is covered, and stops at lowest.
    const float covered = (high.y - top) / zoom;
    const bool hides_builder = site_ < small && covered > over_builder;
    const float lower = hides_builder ? site_ + size().height : std::clamp(covered, 0.f, lowest);
    panel_.setPosition({size().width / 2, size().height / 2 - lower});
}

void CountdownPanel::tickerUpdate() {
    // Standing still also keeps finished from being reported, however long the order takes.
    if (stands_still_) return;
    show();
    // Comes last, because the room may take the panel away in answer to it.
    if (getSecondsLeft() == 0) callback_(Command::finished);
}

void CountdownPanel::checkCancel() {
    const auto* const row = RoomTypeRow::get(room_type_);
    // The box can outlast the panel, so both functions hold a Handle instead of this and test it
    // before use. The question stays open only while time is left.
    const auto runs = [panel = Handle<CountdownPanel>(*this)] {
        return panel && panel->getSecondsLeft() > 0;
    };
    const auto cancel = [panel = Handle<CountdownPanel>(*this)] {
        if (panel) panel->callback_(Command::cancel);
    };
    openWhile(StopBox::show(engine::stage().scene(), fillText(really_cancel, row ? getlang(row->name) : ""),
                            stop_it, cancel),
              runs);
}
