#pragma once

#include <algorithm>
#include <utility>

namespace server {

// The time of a server that runs for months. The machine's clock can be wrong, and put right: the players'
// time follows it ahead, but never goes back or stands still. Nobody gets the presents of a day twice.
class EvenTime {
 public:
    // When the server was alive before: it goes on from there.
    explicit EvenTime(double lived_until) : time_(lived_until) {}

    // `machine` is in seconds since 1970, and `steady` in seconds since anything.
    double at(double machine, double steady) {
        const double passed = steady - std::exchange(steady_, steady);
        time_ = std::max(time_ + (started_ ? passed : 0), machine);
        started_ = true;
        return time_;
    }

 private:
    double time_, steady_ = 0;
    bool started_ = false;
};

}  // namespace server
