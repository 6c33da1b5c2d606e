/*
 * Keeps the server's time running between heartbeats and shows the date on the map's calendar.
 * Heartbeats, the tick of each second and the return from the background all go through moveTo(),
 * so a new day is noticed in one place. The calendar doesn't use that clock: showDate() reckons
 * from the last answer in times_ and from what the device has counted since.
 */
#include "app/hospital_time.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/views/windows.h"
#include "data/day.h"
#include "data/local_time.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/tap.h"

namespace {

// Where the layout of the calendar keeps its parts.
constexpr std::array year_digits = {2304, 2305, 2306, 2307};
constexpr std::array month_digits = {2308, 2309};
constexpr std::array day_digits = {2311, 2312};
constexpr int icon_holder = 2302;

template <std::size_t count>
void showNumber(engine::Node& board, const std::array<int, count>& tags, int number) {
    // Goes from the last place to the first, since number % 10 gives the last digit. Month 7 on
    // two places becomes 7, then 0, and reads 07.
    for (std::size_t place = count; place-- > 0; number /= 10) {
        const std::string digit = std::to_string(number % 10);
        engine::widget<engine::Sprite>(board, tags[place]).setImage("#time_number_000" + digit);
    }
}

}  // namespace

HospitalTime::HospitalTime() {
    // Timers stood still meanwhile.
    returning_ = app().background_time.listen([this](double seconds) {
        // A negative time means that none is known, and there is nothing to move on.
        if (app().server_time >= 0) moveTo(app().server_time + static_cast<std::int64_t>(seconds));
    });
}

void HospitalTime::setServerTime(std::int64_t seconds) {
    moveTo(seconds);
    ticking_.end();
    // The old ticking has ended, so the next second counts from this heartbeat. Without a time the
    // clock stands still.
    if (seconds >= 0) ticking_ = engine::scheduler().every(1, [this] { moveTo(app().server_time + 1); });
}

void HospitalTime::moveTo(std::int64_t seconds) {
    const std::int64_t before = std::exchange(app().server_time, seconds);
    // Whole days are compared: from second 86399 to 86400 the day goes from 0 to 1. The first
    // known time begins no day, nor does a clock that is set back.
    if (before < 0 || seconds / seconds_a_day <= before / seconds_a_day) return;
    // The server's own clock may be a little behind.
    new_day_ = engine::scheduler().once(2, [this] { day_began(); });
}

int HospitalTime::secondsToNextDay() {
    // At midnight a whole day is left, never 0. An unknown time counts as midnight.
    return static_cast<int>(seconds_a_day - std::max<std::int64_t>(0, app().server_time) % seconds_a_day);
}

const ServerTimeList& HospitalTime::getServerTimeList() {
    // A `now` of 0 stands for no answer yet. Both times are then the same, so the calendar shows
    // the device's date.
    if (times_.now == 0) times_.now = times_.client_time = static_cast<std::int64_t>(engine::clock().date());
    return times_;
}

void HospitalTime::getTimeResp(const Value& answer) {
    if (answer.size() > 0) {
        times_.now = answer["now"].integer();
        // Taken together with `now`, because showDate() relies on the distance between the two.
        times_.client_time = static_cast<std::int64_t>(engine::clock().date());
    }
    told();
}

void HospitalTime::gainObject(engine::Node& board) {
    board_ = board;
    initHospitalTimeUI();
    // Where the player is, the day begins at another hour than the server's.
    constexpr double a_minute = 60;
    board.every(a_minute, [this] { showDate(); });
}

void HospitalTime::initHospitalTimeUI() {
    if (!board_) return;
    engine::spriteFrames().load("time/time_card.plist");
    showDate();
    showIcon(has_activity_);
}

// Remembered even without a calendar; initHospitalTimeUI() shows it once there is one.
void HospitalTime::markActivity(bool runs) {
    has_activity_ = runs;
    if (board_) showIcon(runs);
}

// Needs a board: board_ is used here without a check.
void HospitalTime::showDate() {
    const ServerTimeList& told = getServerTimeList();
    // With now 1000, client_time 900 and a device at 960, this is 1060. A device clock that is
    // wrong by a fixed amount cancels out.
    const std::tm date =
        localTime(told.now + static_cast<std::int64_t>(engine::clock().date()) - told.client_time);
    showNumber(*board_, year_digits, date.tm_year + 1900);
    showNumber(*board_, month_digits, date.tm_mon + 1);
    showNumber(*board_, day_digits, date.tm_mday);
}

void HospitalTime::showIcon(bool activity) {
    if (!board_) return;
    auto& holder = engine::widget<engine::Node>(*board_, icon_holder);
    // Takes away the icon of an earlier call, so that they don't pile up.
    holder.removeChildren();
    auto& icon = holder.add<engine::Sprite>("time/advertisement_0001.png");
    icon.setName("notices");
    icon.setPosition({holder.size().width / 2, holder.size().height / 2});
    if (activity) icon.run(engine::loop("quest/activity_inform", 1.0 / 12));
    engine::onTap(icon, [] { openWindow(DialogId::notices); });
}
