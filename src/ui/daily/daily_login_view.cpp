/*
 * Shows the calendar of daily presents and lets the player take them. show() builds all days anew
 * whenever DailyLogin reports a change, so the view keeps no state of its own about what is taken.
 * Both the button and a tap on a day end in take(), while a tap on a day still ahead only shows
 * its present. A tick each second keeps the clock to the next day going.
 */
#include "ui/daily/daily_login_view.h"

#include <string>

#include "app/controls/confirm_box.h"
#include "app/daily/daily_login.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/views/claimed.h"
#include "app/views/goods.h"
#include "app/views/toast_tips.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/layout.h"
#include "engine/sprite.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/dailylogin_ui.layout";
constexpr int taken_before = 630225, days_left = 630222, yours_tomorrow = 678307;
constexpr int one_waits = 675200, some_wait = 675201, tomorrow = 675202;

DailyLogin& calendar() {
    return DailyLogin::getInstance();
}

// Meant for days still ahead: on day 3, day 4 is "tomorrow" and day 5 is 2 days away.
std::string daysUntil(int day) {
    const int days = day - calendar().day();
    return days == 1 ? std::string(getlang(yours_tomorrow)) : fillText(days_left, days);
}

std::string pictureOf(int day) {
    return "img/" + std::string(calendar().present(day).reward_image);
}

// Equipment, and what the whole round leads to.
bool isGreat(int day) {
    return GearRow::get(calendar().present(day).reward_type) || day == DailyLogin::days;
}

}  // namespace

DailyLoginView::DailyLoginView(Panel& window) : window_(window) {
    // The day is asked for at the tap, not now, since it changes with each present taken.
    widget<Button>(window, "take").onClick([this] { take(calendar().waiting()); });
    changed_ = calendar().changed.listen([this] { show(); });
    window.every(1, [this] { countDown(); });
    show();
}

void DailyLoginView::show() {
    auto& days = widget<Panel>(window_, "days");
    days.removeChildren();
    for (int day = 1; day <= DailyLogin::days; ++day) days.adopt(makeDay(day));
    showNext();
    window_.arrange();
}

engine::NodePtr DailyLoginView::makeDay(int day) const {
    // Days gone by without being taken wait just like today. On day 3 with only day 1 taken, 2 and
    // 3 wait and 4 is ahead.
    const bool taken = calendar().isTaken(day), waits = day <= calendar().day() && !taken;
    const char* const ahead = isGreat(day) ? "great" : "ahead";
    auto made = engine::makeFromLayout(layout, taken ? "taken" : waits ? "waiting" : ahead);
    widget<Label>(*made, "day").setText(std::to_string(day));
    widget<Sprite>(*made, "icon").setImage(pictureOf(day));
    widget<Label>(*made, "count").setText(formatNumber(calendar().present(day).reward_count));
    // Every day template must have a button as its root for this cast to hold.
    static_cast<Button&>(*made).onClick([this, day] { tapped(day); });
    // Several days may wait, but only the one that the "take" button would give glows.
    if (day == calendar().waiting()) {
        auto& glow = addLoop(*made, "dailylogin/qdklq", 0.125);
        glow.setPosition({made->size().width / 2, made->size().height / 2});
    }
    return made;
}

void DailyLoginView::take(int day) const {
    const auto days = widget<Panel>(window_, "days").children();
    // Day 1 is the first child. A day of 0 wraps round to a huge index, which the check below
    // turns away.
    const auto place = static_cast<std::size_t>(day) - 1;
    // Stamped before the calendar is told, because show() throws these children away when the
    // change is reported.
    if (place < days.size()) stampClaimed(*days[place]);
    calendar().take(day);
}

void DailyLoginView::tapped(int day) const {
    // What is taken is ruled out first, so the next check lets through only today and missed days;
    // whatever is left lies ahead and is merely described.
    if (calendar().isTaken(day)) return toast(taken_before);
    if (day <= calendar().day()) return take(day);
    const auto& present = calendar().present(day);
    ConfirmBox::show(window_, {.title = daysUntil(day),
                               .text = wordsAboutGoods(present.reward_type, present.reward_text,
                                                       HospitalInfo::getInstance().getLevel()),
                               .picture = pictureOf(day),
                               .caption = std::string(getlang(present.reward_name)),
                               .closes = false,
                               .closes_anywhere = true});
}

// --- What comes next

void DailyLoginView::showNext() {
    int waiting = 0;
    // Counts up to today only. With 3 waiting the text gives the number, with 1 it has its own
    // wording, and with none it names the next present.
    for (int day = 1; day <= calendar().day(); ++day) waiting += !calendar().isTaken(day);
    const auto& next = calendar().present(calendar().day() + 1);
    widget<Label>(window_, "words")
        .setText(waiting > 1   ? fillText(some_wait, waiting)
                 : waiting > 0 ? std::string(getlang(one_waits))
                               : fillText(tomorrow, getlang(next.reward_name), next.reward_count));
    window_.find("take")->setVisible(waiting > 0);
    window_.find("next")->setVisible(waiting == 0);
    // Sets the clock at once; otherwise it would show old text until the next tick.
    countDown();
}

void DailyLoginView::countDown() {
    widget<Label>(window_, "clock").setText(clockText(HospitalTime::secondsToNextDay()));
}
