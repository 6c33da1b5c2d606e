#pragma once

#include <sys/stat.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <utility>

#include "data/day.h"

namespace server {

// A clock that is far behind may soon be put right. After so long, it never will be.
inline constexpr double longest_wait = 7 * seconds_a_day;

// What the machine's clock said when the hospitals of this folder were last stored. Whoever opens them
// changes it.
inline double storedAt(const std::filesystem::path& folder) {
    struct stat file {};
    return ::stat((folder / "hospitals.db").c_str(), &file) == 0 ? static_cast<double>(file.st_mtime) : 0;
}

// For how long it has rested by the machine's clock, which may have been set meanwhile: a few days count at
// most.
inline double restOf(double machine, double stored_at) {
    return std::clamp(machine - stored_at, 0., 3. * seconds_a_day);
}

// Where time goes on after a rest. It never goes back: when the machine's clock is behind, after a game that
// ran fast, say, time waits for it. But nobody shall find the same day evening after evening, nor lose their
// letters or a season by a jump: when the clock is days behind, time runs a little slower during rests, until
// it has caught up.
inline double wokenAt(double machine, double lived_until, double stored_at) {
    const bool waits = lived_until - machine < seconds_a_day;
    return waits ? lived_until : lived_until + 0.75 * restOf(machine, stored_at);
}

// By how much a hospital that rests with its game is ahead of the machine's clock. When that stays behind by
// more than a month, it has once been far ahead: the hospital then goes on as many whole years ahead as it
// must, so that all of the year's events come on their days, and the weekdays stay what they are.
//
// The game keeps `behind_for` from one start to the next: the rests since the clock was first far behind.
inline double aheadOf(double machine, double lived_until, double stored_at, std::int64_t& behind_for) {
    constexpr double month = 35 * seconds_a_day, year = 364 * seconds_a_day;
    const double ahead = std::max(0., lived_until - machine), years = year * std::floor(ahead / year);
    // A clock that has just been put back proves nothing.
    const bool goes_on = ahead >= month && machine > stored_at - seconds_a_day;
    behind_for = goes_on ? behind_for + static_cast<std::int64_t>(restOf(machine, stored_at)) : 0;
    if (ahead - years >= month && behind_for >= longest_wait) return years + year;
    return std::max(0., wokenAt(machine, lived_until - years, stored_at) + years - machine);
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
