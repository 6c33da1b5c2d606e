/*
 * Checks the sums behind the staff: ability, speed, energy, morale, experience, prices and the
 * ranges of polishing. The tables are loaded once for the suite and kind() hands out their rows.
 * Where a test wants a column of its own choice, it changes a copy, so that the other tests still
 * see the shipped values.
 */
#include "data/staff_rules.h"

#include <gtest/gtest.h>

namespace {

class StaffRules : public testing::Test {
 protected:
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }

    // The id has to exist, as the row is dereferenced without a look.
    static const EmployeeRow& kind(int id) { return *EmployeeRow::get(id); }
};

TEST_F(StaffRules, CureAbilityCountsStarsStatueUnionAndGear) {
    EmployeeRow pupil = kind(40008);  // its stars count half as much again
    // Set to 0 so that the shipped rate has no part in the expected ability. The last two cases
    // then show gear 10 against gear 9: the first number rises from 60 to 64 as well as the last
    // one from 16 to 19.
    pupil.care_rate = 0;
    const struct {
        StaffMember member;
        CureAbility ability;
    } cases[] = {
        {{kind(11003), 3, 0, true, 3}, {35, 7, 1, 0}},
        {{kind(11003), 0}, {15, 0, 0, 0}},
        {{kind(11003), 75}, {605, 0, 0, 0}},
        {{kind(14005), 1, 5}, {25, 0, 0, 3}},
        {{kind(14005), 8, 12}, {95, 0, 0, 28}},
        {{pupil, 5, 9}, {60, 0, 0, 16}},
        {{pupil, 5, 10}, {64, 0, 0, 19}},
    };
    for (const auto& [member, ability] : cases) {
        EXPECT_EQ(cureAbility(member), ability)
            << member.kind.id << " with " << member.star << " stars and gear " << member.gear_level;
    }
}

TEST_F(StaffRules, SpeedEnergyAndMorale) {
    EmployeeRow worker = kind(40000);
    worker.speed_rate = 800;
    EXPECT_EQ(workSpeed({worker, 3, 10, true}), (WorkSpeed{1800, 1360}));
    EXPECT_EQ(workSpeed({worker, 60}), (WorkSpeed{4300, 0}));
    // The hp is read from the row, so the test holds the additions and not the shipped value. The
    // 7 is the second argument, added unchanged, as is the 5 for the morale below.
    EXPECT_EQ(maxEnergy({kind(14005), 9, 10}, 7), kind(14005).hp + 10 + 100 + 7);
    EXPECT_EQ(maxMorale({kind(11000), 27}, 5), 100 + 185 + 5);
}

TEST_F(StaffRules, ExperienceFillsOneStarAfterTheOther) {
    // Star 1 takes 2000 and star 2 takes 10000, so 12005 gained at once passes two stars and
    // leaves 5. Reaching the exact sum raises the star and starts again from 0. Star 60 is the
    // last: what is gained beyond it is dropped.
    const struct {
        StarProgress before;
        long long gained;
        StarProgress after;
    } cases[] = {
        {{1, 0}, 1999, {1, 1999}},        {{1, 1500}, 500, {2, 0}}, {{1, 0}, 2000 + 10000 + 5, {3, 5}},
        {{59, 0}, 55000000 + 1, {60, 0}}, {{60, 0}, 1000, {60, 0}},
    };
    for (const auto& [before, gained, after] : cases) {
        EXPECT_EQ(withExperience(before, gained), after) << before.star << " and " << gained;
    }
}

TEST_F(StaffRules, BooksAndBedsAreWorthMoreInABiggerHospital) {
    EXPECT_EQ(bookExperience(60011, 10), 30000);
    EXPECT_EQ(bookExperience(60015, 41), 148000);
    EXPECT_EQ(bookExperience(60014, 105), 3535000);
    EXPECT_EQ(bookExperience(60016, 105), 0);
    EXPECT_EQ(restExperience(119, 9), 1);
    EXPECT_EQ(restExperience(600, 10), 20);
    EXPECT_EQ(restExperience(60, 250), 30);
}

TEST_F(StaffRules, Prices) {
    EXPECT_EQ(hiringPrice(kind(11003)), (Price{4000, 0}));
    EmployeeRow officer = kind(40000);
    // 80 percent of 101 is 80.8, which shows that the price is rounded up to 81; a round 100 would
    // not.
    officer.gem = 101;
    EXPECT_EQ(hiringPrice(officer, 80), (Price{0, 81}));
    EXPECT_EQ(raisePrice(1), 100);
    EXPECT_EQ(raisePrice(200), 14030);
    int full_gear = 0;
    int reduced = 0;
    for (int level = 0; level <= 10; ++level) {
        // A level without a price adds nothing, so the loop can run over both ends and still give
        // the cost of the whole gear.
        full_gear += gearPrice(*ExclusiveGearRow::get(40000), level).value_or(0);
        reduced += gearPrice(*ExclusiveGearRow::get(50000), level).value_or(0);
    }
    EXPECT_EQ(full_gear, 540);
    EXPECT_EQ(reduced, 450);
}

TEST_F(StaffRules, PolishingReachesTheBandsOfTheGrade) {
    // Grades 1 and 7 stand just outside those that can be polished and give no range. Neighbouring
    // ranges overlap: grade 3 ends at 15 while grade 4 starts at 6.
    const std::pair<int, std::optional<PolishRange>> cases[] = {
        {1, std::nullopt},        {2, PolishRange{1, 10}},  {3, PolishRange{1, 15}}, {4, PolishRange{6, 20}},
        {5, PolishRange{11, 25}}, {6, PolishRange{16, 40}}, {7, std::nullopt},
    };
    for (const auto& [grade, range] : cases) {
        EXPECT_EQ(polishRange(grade, StaffAttribute::cure), range) << grade;
    }
}

}  // namespace
