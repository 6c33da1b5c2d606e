/*
 * Draws guests for the summer run and checks them against the rule that admits them, then checks
 * how a star is split into trait levels.
 */
#include <gtest/gtest.h>

#include "app/events/summer_run.h"
#include "data/patients.h"

namespace {

// What the game draws, the server has to let in.
TEST(SummerGuests, FitTheHospitalAndTheLevelOfTheRun) {
    loadTables(GAME_RESOURCES "/data");
    // A fixed seed draws the same guests in each run, so a failure can be repeated.
    engine::Random chance(1);
    for (const int level : {1, 30, 200}) {
        for (int star = 1; star <= summer::highest_star; ++star) {
            const auto guests = drawGuests(level, star, chance);
            EXPECT_EQ(guests.size(), 10u);
            for (const auto& [name, guest] : guests) {
                EXPECT_TRUE(mayCome(guest, level, star)) << name << " at " << level << ", " << star;
                // Takes the next star, with the highest going round to 1, since a guest must fit
                // only the star it was drawn for.
                EXPECT_FALSE(mayCome(guest, level, star % summer::highest_star + 1));
            }
        }
    }
}

TEST(SummerGuests, BringTraitsThatAddUpToTheLevel) {
    // A trait has at most level 3 and a guest at most four traits, so 8 becomes 3, 3 and 2, while
    // 15 stops at a sum of 12.
    const std::map<int, std::vector<int>> expected = {{1, {1}},       {3, {3}},           {4, {3, 1}},
                                                      {8, {3, 3, 2}}, {12, {3, 3, 3, 3}}, {15, {3, 3, 3, 3}}};
    for (const auto& [star, levels] : expected) EXPECT_EQ(summer::traitLevels(star), levels) << star;
}

}  // namespace
