#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <utility>

#include "data/day.h"

namespace server {

// By how much a hospital that rests with its game is ahead of the machine's clock: time never goes back in
// it. After a game that ran fast it waits for the clock, and also when the clock is far behind, which may
// soon be put right. But when that lasts for a week, the clock has once been far ahead: nobody waits for
// months. The hospital then goes on as many whole years ahead as it must, so that all of the year's events
// come on their days, and the weekdays stay what they are.
//
// The game keeps `behind_since` from one start to the next: when the clock was first far behind, or 0.
inline double aheadOf(double machine, double lived_until, std::int64_t& behind_since) {
    constexpr double week = 7 * seconds_a_day, year = 52 * week;
    const double ahead = std::max(0., lived_until - machine), years = year * std::floor(ahead / year);
    const auto now = static_cast<std::int64_t>(machine);
    if (ahead < week) {
        behind_since = 0;
    } else if (!behind_since || now < behind_since) {
        behind_since = now;
    }
    const bool waits = ahead - years < week || machine - static_cast<double>(behind_since) < week;
    return waits ? ahead : years + year;
}

// The time of a server that runs for months. The machine's clock can be wrong, and put right: the players'
// time follows it ahead, but never goes back or stands still. Nobody gets the presents of a day twice. And as
// it never goes back, it doesn't follow far at once: a clock that is a year ahead for a moment takes nothing.
class EvenTime {
 public:
    // When the server was alive before: it goes on from there. 0 for a new one.
    explicit EvenTime(double lived_until) : time_(lived_until), farthest_(lived_until > 0 ? year : forever) {}

    // `machine` is in seconds since 1970, and `steady` in seconds since anything.
    double at(double machine, double steady) {
        if (!std::exchange(started_, true)) {
            steady_ = doubted_since_ = steady;
            settled_ = steady + time_to_settle;
        }
        time_ += steady - std::exchange(steady_, steady);
        if (machine <= time_ + farthest_) {
            time_ = std::max(time_, machine);
            if (steady >= settled_) farthest_ = day;
            doubted_since_ = steady;
        } else if (steady - doubted_since_ >= time_to_prove) {
            time_ = machine;
            doubted_since_ = steady;
        }
        return time_;
    }

 private:
    static constexpr double day = seconds_a_day, year = 365 * day, forever = 1e18;
    // For how long a clock must be far ahead to be believed.
    static constexpr double time_to_prove = 3600;
    // A machine without a battery starts at the time when it was switched off, and asks the network a little
    // later than it starts its server.
    static constexpr double time_to_settle = 300;

    double time_, steady_ = 0;
    // How far ahead it may be at once. A server may have rested for months, and now run for less than an hour
    // each evening: its players would never see another day.
    double farthest_;
    double doubted_since_ = 0, settled_ = 0;
    bool started_ = false;
};

}  // namespace server
