#pragma once

#include <vector>

#include "data/quests.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// The calendar of presents: one for each day on which the player comes, thirty in a round. The server counts
// the days and gives the presents; those that were missed wait.
class DailyLogin : public SessionModule<DailyLogin> {
 public:
    static constexpr int days = LoginDayRow::days;

    // Once the hospital is on show: a present that waits greets the player.
    void begin();
    // The player comes to look: the answer opens the calendar.
    void visit();

    // How many days of this round have come; 0 while the server hasn't told.
    int day() const { return day_; }
    bool isTaken(int day) const;
    // The first present that waits, or 0.
    int waiting() const;
    // What a day of this round gives; past its end, of the next one.
    const LoginDayRow& present(int day) const;
    // Tomorrow's, once there is nothing left to take today; else null.
    const LoginDayRow* tomorrows() const;
    void take(int day);

    engine::Signal<> changed;

 private:
    // A present that waits greets the player.
    void offer();
    void onDailyLogin(const Value& answer);
    void onDailyLoginReward(const Value& answer);

    int day_ = 0, round_ = 1;
    std::vector<bool> taken_;
    bool visits_ = false, offers_ = false;
    std::vector<engine::Registration> listening_;
};
