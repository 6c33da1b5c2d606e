/*
 * Simulates 108,000 steps of a sixtieth of a second. Cars enter at one end and people block
 * crossings at random; each step notes every front, lets `street.drive` move all cars, then checks
 * crossings and gaps against the new places. Cars leave at the far end or once their time is up.
 */
#include "app/vehicles/street.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <list>

#include "engine/random.h"

namespace {

// `y` counts as the middle of a car: lengths 8 and 4 touch when less than 6 apart. Opposite
// directions don't meet.
bool touch(const Driver& one, const Driver& other) {
    return one.away == other.away && std::abs(one.y - other.y) < (one.length + other.length) / 2;
}

}  // namespace

// Half an hour of traffic in which people cross now and then.
TEST(Street, NobodyDrivesIntoAnybodyAndEverybodyArrives) {
    constexpr double frame = 1.0 / 60, low = -10, high = 110, long_enough = 120;
    Street street;
    engine::Random random(3);
    struct Car : Driver {
        double on_the_road = 0;
    };
    std::list<Car> cars;
    int arrived = 0;
    for (int step = 0; step < 30 * 60 * 60; ++step) {
        if (step % 240 == 0 && cars.size() < Street::most) {
            Car car;
            car.away = random.happens(50);
            car.length = random.oneOf(std::array{2.5, 4.0, 8.0});
            car.pace = car.speed = random.between(5, 9);
            car.y = car.away ? low : high;
            // With lengths up to 8, a distance of 14 leaves at least 6 free, so no car starts
            // inside another.
            if (std::ranges::none_of(cars, [&](const Car& other) { return std::abs(other.y - car.y) < 14; }))
                cars.push_back(car);
        }
        if (step % 180 == 0) {
            street.walked_on.clear();
            for (const int row : Street::crossings) {
                if (random.happens(40)) street.walked_on.push_back(row);
            }
        }
        std::vector<Driver*> drivers;
        std::vector<double> fronts;
        for (Car& car : cars) drivers.push_back(&car), fronts.push_back(car.front());
        street.drive(drivers, frame);
        for (std::size_t i = 0; i < drivers.size(); ++i) {
            for (const int row : street.walked_on) {
                // The near kerb depends on the direction. A front already past it may go on; one
                // still before it must stay there.
                const double kerb = drivers[i]->away ? row : row + Street::crossing_width;
                ASSERT_EQ(fronts[i] < kerb, drivers[i]->front() < kerb) << "drives on to crossing " << row;
            }
            for (std::size_t j = 0; j < i; ++j)
                ASSERT_FALSE(touch(*drivers[i], *drivers[j]))
                    << "at " << drivers[i]->y << " and " << drivers[j]->y << " after " << step;
        }
        // For a list this asks once per car, so time and arrivals may be counted here.
        std::erase_if(cars, [&](Car& car) {
            car.on_the_road += frame;
            EXPECT_LT(car.on_the_road, long_enough) << "stuck at " << car.y;
            const bool is_there = car.away ? car.y > high : car.y < low;
            arrived += is_there;
            return is_there || car.on_the_road > long_enough;
        });
    }
    EXPECT_GT(arrived, 100);
}
