/*
 * Pins down what the price functions ask for: skipped countdowns, missing money, rooms and their
 * levels, builders, warehouse slots, spins and extra patients. The fixture loads the shipped
 * tables before each test, and many of the sums rest on those rows, so editing a row can fail a
 * test just as a change of code can. Two tests compare instead of naming sums: one sets the levels
 * of a room type against those of the type it serves as, the other works out prices a second way
 * from counts.
 */
#include "data/prices.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "data/patient_quota.h"
#include "data/shops.h"
#include "data/workplaces.h"

namespace {

class Prices : public testing::Test {
 protected:
    Prices() { loadTables(std::filesystem::path(GAME_RESOURCES) / "data"); }
};

TEST_F(Prices, EveryStartedStretchOfACountdownCosts) {
    // The cases stand on both sides of a step. Building costs 4 gems for each started minute: 60 s
    // is one minute, 61 s counts as two and costs 8, 3600 s costs 240. An upgrade goes by 300 s,
    // so 301 s costs a second 2 gems, while a patient costs 1 however long the wait is.
    const struct {
        Wait wait;
        int seconds;
        int gems;
    } cases[] = {
        {Wait::build, -1, 0},    {Wait::build, 0, 0},      {Wait::build, 1, 4},      {Wait::build, 60, 4},
        {Wait::build, 61, 8},    {Wait::build, 3600, 240}, {Wait::research, 61, 8},  {Wait::upgrade, 1, 2},
        {Wait::upgrade, 300, 2}, {Wait::upgrade, 301, 4},  {Wait::study, 361, 4},    {Wait::rescue, 300, 1},
        {Wait::rescue, 301, 2},  {Wait::patient, 1, 1},    {Wait::patient, 9999, 1},
    };
    for (const auto& [wait, seconds, gems] : cases) {
        EXPECT_EQ(skipPrice(wait, seconds), gems)
            << static_cast<int>(wait) << " with " << seconds << " s left";
    }
}

TEST_F(Prices, GemsCoverWhatIsMissing) {
    // One gem stands in for up to 300 of missing money, rounded up: 70000 short makes 234, 300
    // short makes 1 and 301 short makes 2. A balance below zero counts as empty, so with -5 the
    // price of 300 and 10 gems becomes 11 gems and takes no money.
    EXPECT_EQ(paidWith(10000, {80000, 0}), (Price{10000, 234}));
    EXPECT_EQ(paidWith(79700, {80000, 0}), (Price{79700, 1}));
    EXPECT_EQ(paidWith(79699, {80000, 0}), (Price{79699, 2}));
    EXPECT_EQ(paidWith(80000, {80000, 0}), (Price{80000, 0}));
    EXPECT_EQ(paidWith(-5, {300, 10}), (Price{0, 11}));
    EXPECT_EQ(gemsForCards(60002, 3), 36);
    EXPECT_EQ(gemsForCards(60002, -3), 0);
    EXPECT_EQ(gemsForCards(60016, 1), std::nullopt) << "a book is no card";
}

TEST_F(Prices, AnActivityIsRoundedUp) {
    // The id decides which half of the price is filled, and the last number is a percentage: 15 at
    // 85 is 12.75 and becomes 13 gems.
    EXPECT_EQ(priceIn(60000, 15, 85), (Price{0, 13}));
    EXPECT_EQ(priceIn(60005, 2500, 80), (Price{2000, 0}));
}

TEST_F(Prices, RoomsAreBoughtImprovedAndPulledDown) {
    EXPECT_EQ(roomPrice(105, 0), (Price{60000, 0}));
    EXPECT_EQ(roomPrice(105, 1), (Price{180000, 0}));
    EXPECT_EQ(roomPrice(100, 1), roomPrice(100, 0)) << "every hospital has two clinics";
    EXPECT_EQ(roomPrice(100, 50), roomPrice(100, 6)) << "no dearer than that";
    EXPECT_EQ(roomPrice(99, 3), roomPrice(99, 0)) << "everybody has to pass a desk";
    EXPECT_EQ(roomPrice(304, 0)->gems, 0);
    EXPECT_EQ(roomPrice(304, 1), (Price{0, 1000}));
    EXPECT_EQ(roomPrice(305, 1), (Price{0, 1000}));
    EXPECT_EQ(roomPrice(94, 0), std::nullopt) << "a desk that only comes as a gift";
    EXPECT_EQ(roomPrice(301, 0), std::nullopt) << "no such room";
    // Half the price comes back: 30000 of the 60000 for a first room, or half of the sum that is
    // passed in.
    EXPECT_EQ(demolitionRefund(105), (Price{30000, 0}));
    EXPECT_EQ(demolitionRefund(105, 180000), (Price{90000, 0}));
    EXPECT_EQ(demolitionRefund(94), Price{});
    // The id of a level is the room type followed by two digits, so level 10 of 206 is 20610.
    // After the last level there is no row, and the caller gets a null pointer.
    EXPECT_EQ(nextRoomLevel(206, 9)->id, 20610);
    EXPECT_EQ(nextRoomLevel(206, 20), nullptr);
}

TEST_F(Prices, ADeskFromAShopIsImprovedLikeAnyOther) {
    const auto rows = [](int type) {
        // The id is left out, since it contains the room type and would differ between two types
        // that are otherwise alike. Each type needs a row for level 0 up to the top level, because
        // the result of the lookup is dereferenced.
        std::vector<std::array<int, 6>> levels;
        for (int level = 0; level <= RoomLevelRow::top_level; ++level) {
            const RoomLevelRow& row = *RoomLevelRow::of(type, level);
            levels.push_back({row.work_cd, row.money, row.exp, row.cost, row.cd, row.unlock});
        }
        return levels;
    };
    for (const RoomTypeRow& room : RoomTypeRow::all())
        EXPECT_EQ(rows(room.id), rows(servesAs(room.id))) << room.id;
}

TEST_F(Prices, BuildersAndSlotsGrowDearer) {
    EXPECT_EQ(builderPrice(1), 130);
    EXPECT_EQ(builderPrice(3), 390);
    // The second argument is a percentage: 33 of 130 is 42.9, rounded up to 43.
    EXPECT_EQ(builderPrice(1, 33), 43);
    EXPECT_EQ(warehouseSlotPrice(2), 20);
    EXPECT_EQ(warehouseSlotPrice(9), 160);
    EXPECT_EQ(warehouseSlotPrice(10), 200);
    EXPECT_EQ(warehouseSlotPrice(30), 200);
}

// Both prices travel as counts, in two ways each. What the first games make of them is what the till takes.
TEST_F(Prices, OfSpinsAndMorePatientsAreReadAlikeByOlderGames) {
    // The count is held between 1 and 20 and the price stops at 20. Two spins cost 7 + 2 = 9 at a
    // step of 2; their count in odd numbers, 3, gives the same 9 at a step of 1. Both readings
    // have to agree with spinPrice, or two games would show different prices for one spin.
    const auto spin_price = [](int count, int dearer) {
        return std::min(20, 7 + dearer * (std::clamp(count, 1, 20) - 1));
    };
    for (int spins = 1; spins < 30; ++spins) {
        EXPECT_EQ(spin_price(spins, 2), spinPrice(spins)) << spins;
        EXPECT_EQ(spin_price(inOddNumbers(spins), 1), spinPrice(spins)) << spins;
        EXPECT_EQ(fromOddNumber(inOddNumbers(spins)), spins);
    }
    const PatientFlowRow& today = *PatientFlowRow::of(20);
    for (int purchases = 0; purchases < 30; ++purchases) {
        // The first purchases_untold purchases are left out of the count, and five more are free
        // of any rise. After that each adds 5 percent of the base price, rounded up: a base of 30
        // with one dearer purchase gives 30 + 2 = 32.
        const int told = std::max(0, purchases - purchases_untold), dearer = std::max(0, told - 5);
        const Price price = {today.cost2 + (today.cost2 * dearer * 5 + 99) / 100, 0};
        EXPECT_EQ(morePatientsPrice(today, 2, purchases), price) << purchases;
        // A reader who only knows the told count must reach the same price, also when it is 0 and
        // the true number could be anything up to purchases_untold.
        EXPECT_EQ(morePatientsPrice(today, 2, told + purchases_untold), price) << purchases;
    }
}

}  // namespace
