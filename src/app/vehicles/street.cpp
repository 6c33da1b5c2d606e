#include "app/vehicles/street.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double lane_down = 7.5, lane_up = 10.3;
// To the other lane and back.
constexpr double turn = 5;
constexpr double speeds_up = 5, brakes = 9;
constexpr double apart = 1.6, before_a_line = 0.7;
// Whoever has come to rest at a line may be so far beyond it.
constexpr double a_hair = 1e-6;
// So much room the longest bus needs to come back from there.
constexpr double back_in_lane = 9;
// Whoever has to change the lane lets those pass first who are so near.
constexpr double comes_soon = 14;

double laneOf(bool away) {
    return away ? lane_up : lane_down;
}

double smooth(double part) {
    part = std::clamp(part, 0.0, 1.0);
    return part * part * (3 - 2 * part);
}

bool isBetween(const Driver& driver, double low, double high) {
    return std::max(driver.front(), driver.back()) > low && std::min(driver.front(), driver.back()) < high;
}

}  // namespace

double Street::across(const Driver& driver) const {
    double aside = 0;
    for (const Narrow& narrow : narrows) {
        if (narrow.away != driver.away) continue;
        const double entered = -driver.wayTo(driver.away ? narrow.low : narrow.high);
        const double left = driver.away ? narrow.high - driver.back() : driver.back() - narrow.low;
        aside = std::max(aside, std::min(smooth(entered / turn), smooth(left / turn)));
    }
    return laneOf(driver.away) + (laneOf(!driver.away) - laneOf(driver.away)) * aside;
}

double Street::wayFree(const Driver& driver, std::span<Driver* const> drivers) const {
    double free = 100;
    const auto stopAt = [&](double line, double beyond = a_hair) {
        const double way = driver.wayTo(line);
        if (way > -beyond) free = std::min(free, std::max(way, 0.0));
    };
    for (const int row : walked_on)
        stopAt(driver.away ? row - before_a_line : row + crossing_width + before_a_line, before_a_line);
    for (const Driver* const one : drivers) {
        const Driver& other = *one;
        if (one == &driver) continue;
        if (other.away == driver.away) {
            const double way = driver.wayTo(other.back());
            if (driver.wayTo(other.y) > 0) free = std::min(free, std::max(way - apart, 0.0));
            continue;
        }
        for (const Narrow& narrow : narrows) {
            // Whoever changes the lane does so as long as it is, and lets all pass who come.
            if (narrow.away != driver.away) {
                if (isBetween(other, std::min(narrow.low, narrow.line), std::max(narrow.high, narrow.line)))
                    stopAt(driver.away ? narrow.low - back_in_lane : narrow.high + back_in_lane);
            } else if (driver.away ? isBetween(other, narrow.low - driver.length, narrow.high + comes_soon)
                                   : isBetween(other, narrow.low - comes_soon, narrow.high + driver.length)) {
                stopAt(narrow.line);
            }
        }
    }
    return free;
}

void Street::drive(std::span<Driver* const> drivers, double seconds) const {
    for (Driver* const one : drivers) {
        Driver& driver = *one;
        const double way = stopped ? 0 : wayFree(driver, drivers);
        driver.speed =
            std::min({driver.pace, driver.speed + speeds_up * seconds, std::sqrt(2 * brakes * way)});
        const double step = std::min(driver.speed * seconds, way);
        driver.y += driver.away ? step : -step;
    }
}
