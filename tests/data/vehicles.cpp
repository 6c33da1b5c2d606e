/*
 * Checks which cars the dealer offers, in what order and with how many colours, what they cost at
 * a reduced percentage, and how rest and tip depend on car and patient. Each test loads the tables
 * before it asks for a car.
 */
#include "data/vehicles.h"

#include <gtest/gtest.h>

#include "data/table.h"

namespace {

// The id has to exist, and the tables have to be loaded before the call.
const VehicleRow& car(int id) {
    return *VehicleRow::get(id);
}

TEST(Vehicles, TheDealerSellsAllButTheGifts) {
    loadTables(GAME_RESOURCES "/data");
    std::vector<int> models, colours;
    for (const CarModel& model : carModels()) {
        models.push_back(model.id);
        colours.push_back(model.colours);
    }
    EXPECT_EQ(models, (std::vector{102, 103, 104, 105, 106, 107, 108, 109, 111, 112}));
    EXPECT_EQ(colours, (std::vector{4, 4, 4, 1, 5, 1, 1, 1, 1, 1}));
    EXPECT_EQ(priceOf(car(1061), 85), (Price{0, 663}));
    EXPECT_EQ(priceOf(car(1021), 88), (Price{0, 634}));
}

TEST(Vehicles, RestAndTipDependOnTheCar) {
    loadTables(GAME_RESOURCES "/data");
    EXPECT_EQ(restAfter(car(1021), Ride::cured), 557);
    // The flag halves the rest and drops the remainder: 557 becomes 278.
    EXPECT_EQ(restAfter(car(1021), Ride::cured, true), 278);
    EXPECT_EQ(restAfter(car(1021), Ride::uncured), 3900);
    constexpr int hiccups = 300100;
    EXPECT_GT(tipOf(car(1021), hiccups), 0);
    EXPECT_GT(tipOf(car(1121), hiccups), tipOf(car(1021), hiccups));
    EXPECT_EQ(tipOf(car(1021), 7), 0);  // nobody
}

}  // namespace
