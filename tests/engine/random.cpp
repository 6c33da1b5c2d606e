#include "engine/random.h"

#include <gtest/gtest.h>

#include <limits>
#include <vector>

namespace {

// A stored seed, a play script and a bug report mean the same game everywhere.
TEST(Random, GivesTheSameNumbersForTheSameSeedEverywhere) {
    engine::Random random(1);
    std::vector<int> dice;
    for (int i = 0; i < 8; ++i) dice.push_back(random.between(1, 6));
    EXPECT_EQ(dice, (std::vector{1, 1, 3, 1, 3, 6, 3, 1}));
    EXPECT_DOUBLE_EQ(random.fraction(), 0.56984714870209663);
    EXPECT_EQ(random.between(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()), 580813660);
    EXPECT_EQ(random.between(5, 5), 5);
    EXPECT_EQ(random.between(5, 4), 5);
}

}  // namespace
