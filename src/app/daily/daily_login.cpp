/*
 * Keeps the calendar of presents as the server last told it, and decides what the player sees of
 * it. visit and offer each set a flag and send the same request; onDailyLogin uses up the flags
 * and opens the calendar, queues a greeting or shows a short text. Taking a present only sends a
 * request: the record here changes with the next calendar.
 */
#include "app/daily/daily_login.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/config/dialog_id.h"
#include "app/hospital_time.h"
#include "app/progress/daily_bill.h"
#include "app/progress/tutorial.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/greetings.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

using Presents = LoginDayRow;

constexpr int taken_before = 630225, first_a_cure = 676503;

}  // namespace

void DailyLogin::begin() {
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"daily_login_resp", &DailyLogin::onDailyLogin},
                {"daily_login_reward_resp", &DailyLogin::onDailyLoginReward}}));
    listening_.push_back(HospitalTime::getInstance().day_began.listen([this] { offer(); }));
    listening_.push_back(DailyBill::getInstance().broke.listen([this] { offer(); }));
    ServerLink::getInstance().send("daily_login", {{"login", "1"}});
}

void DailyLogin::visit() {
    visits_ = true;
    sendOnce("daily_login");
}

void DailyLogin::offer() {
    offers_ = true;
    ServerLink::getInstance().send("daily_login");
}

bool DailyLogin::isTaken(int day) const {
    // Days count from 1, the record from 0. A day beyond the record counts as not taken.
    return day >= 1 && day <= static_cast<int>(taken_.size()) && taken_[static_cast<std::size_t>(day) - 1];
}

int DailyLogin::waiting() const {
    // Days still to come are not looked at. On day 5 with only the first two taken, the answer is
    // 3.
    for (int day = 1; day <= day_; ++day) {
        if (!isTaken(day)) return day;
    }
    return 0;
}

const Presents* DailyLogin::tomorrows() const {
    return day_ && !waiting() ? &present(day_ + 1) : nullptr;
}

const Presents& DailyLogin::present(int day) const {
    // The day after the last of a round belongs to the next round, and after the last round the
    // first follows. The key is the round times 1000 plus the day: day 7 of round 2 is 2007.
    const int round = day > Presents::days ? round_ % Presents::rounds + 1 : round_;
    return *Presents::get(round * 1000 + (day - 1) % Presents::days + 1);
}

void DailyLogin::take(int day) {
    sendOnce("daily_login_reward", {{"day", day}});
}

void DailyLogin::onDailyLogin(const Value& answer) {
    const Value calendar = unserialize(answer["rs"]);
    day_ = std::clamp(calendar["day"].whole(), 0, Presents::days);
    round_ = std::clamp(calendar["round"].whole(), 1, Presents::rounds);
    taken_.clear();
    // The place in the list makes the day; the key that comes with it isn't used.
    for (const auto& [day, taken] : calendar["record"]) taken_.push_back(taken.integer() != 0);

    // Both flags are cleared by the first answer, so a later one doesn't open the window again.
    const bool visits = std::exchange(visits_, false);
    // begin sets no flag; an answer with a login field counts as an offer by itself.
    const bool offers = std::exchange(offers_, false) || answer["login"].exists();
    auto& greetings = Greetings::getInstance();
    // The old greeting goes before a new one may be added, so that there aren't two, and also once
    // no present waits.
    if (visits || offers || !waiting()) greetings.drop(Greeting::present);
    // During the tutorial the calendar stays shut: a visit gets a text, and an offer is used up
    // without a greeting.
    if (Tutorial::getInstance().isOver()) {
        if (visits) {
            openWindow(DialogId::daily_login);
        } else if (offers && waiting()) {
            greetings.add(Greeting::present, [] { openWindow(DialogId::daily_login); });
        }
    } else if (visits) {
        toast(first_a_cure);
    }
    changed();
    DailyBill::getInstance().presentsAreOffered();
}

void DailyLogin::onDailyLoginReward(const Value& answer) {
    if (doneOrTold(answer["ret"], {{-2, taken_before}}))
        RewardAnimate::getInstance().showReward(answer["item"].whole(), answer["num"].integer());
}
