/*
 * Works out gem prices by whole-number arithmetic alone.
 */
#include "data/growth_prices.h"

#include <cstdlib>

int swapPrice(int star, int other_star, int rate) {
    constexpr int gems_for_a_star = 14;
    const int stars = std::abs(star - other_star);
    // Stars 5 and 2 at 50 percent cost 3 * 14 * 50 / 100 = 21 gems; equal stars start from 1.
    return (stars ? stars * gems_for_a_star : 1) * rate / 100;
}

long long gemsForCrystals(int missing) {
    constexpr int gems_for_a_crystal = 3;
    return 1LL * gems_for_a_crystal * missing;
}
