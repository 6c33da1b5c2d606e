// Rules between the rows of quests, prizes and unions that a careless edit could break.
#include <gtest/gtest.h>

#include "data/quests.h"
#include "data/shops.h"
#include "data/unions.h"

namespace {

class GoalTables : public testing::Test {
 protected:
    // Loaded once for the suite; the tests only read the tables, so they may run in any order.
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }
};

TEST_F(GoalTables, MedalsFollowThePoints) {
    // 200 and 201 lie on either side of a step: 200 points still mean medal 1001 with 1 to go, 201
    // mean 1002 with 150 to go. At 9000 medal 1025 leaves 0, not a negative number.
    const std::pair<int, std::pair<int, int>> cases[] = {
        {0, {1001, 201}}, {200, {1001, 1}}, {201, {1002, 150}}, {6700, {1025, 1}}, {9000, {1025, 0}},
    };
    for (const auto& [points, expected] : cases) {
        const vexa_table_xunzhang& medal = vexa_table_xunzhang::of(points);
        EXPECT_EQ(std::pair(medal.id, medal.pointsToNext(points)), expected) << points;
    }
}

TEST_F(GoalTables, GradesFollowTheContribution) {
    // A grade's exp is the first contribution past it: 350 already has the grade that ends at 750.
    // INT32_MAX lies beyond the last end and still gets that grade.
    const std::pair<int, std::array<int, 3>> cases[] = {
        {0, {350, 1, 1}},
        {350, {750, 1, 2}},
        {2200, {2800, 2, 1}},
        {1500000, {99999999, 8, 5}},
        {INT32_MAX, {99999999, 8, 5}},
    };
    for (const auto& [contribution, expected] : cases) {
        const vexa_table_lmpinji& grade = vexa_table_lmpinji::of(contribution);
        EXPECT_EQ((std::array{grade.exp, grade.title(), grade.stars()}), expected) << contribution;
    }
}

TEST_F(GoalTables, EveryRoundOfTheCalendarHasItsDays) {
    // With each key looked up below, the count leaves no room for surplus rows. A key such as 2003
    // is round 2, day 3.
    EXPECT_EQ(vexa_table_dailylogin::get_all_data().size(),
              std::size_t(vexa_table_dailylogin::rounds * vexa_table_dailylogin::days));
    for (int round = 1; round <= vexa_table_dailylogin::rounds; ++round) {
        for (int day = 1; day <= vexa_table_dailylogin::days; ++day) {
            EXPECT_NE(vexa_table_dailylogin::get_data(round * 1000 + day), nullptr) << round << ", " << day;
        }
    }
}

}  // namespace
