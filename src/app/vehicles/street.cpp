#include "app/vehicles/street.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double speeds_up = 5, brakes = 9;
constexpr double apart = 1.6;
// Whoever waits leaves people room to stand at the kerb; who had come nearer before they came stops right at
// their crossing.
constexpr double before_people = 2.4, at_the_last = 0.4;
// Whoever has come to rest at a line may be so far beyond it.
constexpr double a_hair = 1e-6;

}  // namespace

double Street::wayFree(const Driver& driver, std::span<Driver* const> drivers) const {
    double free = 100;
    for (const int row : walked_on) {
        const double kerb = driver.wayTo(driver.away ? row : row + crossing_width);
        if (kerb <= 0) continue;
        const double way = kerb - before_people;
        free = std::min(free, way > -a_hair ? std::max(way, 0.0) : std::max(kerb - at_the_last, 0.0));
    }
    for (const Driver* const other : drivers) {
        if (other != &driver && other->away == driver.away && driver.wayTo(other->y) > 0)
            free = std::min(free, std::max(driver.wayTo(other->back()) - apart, 0.0));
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
