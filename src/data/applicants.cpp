#include "data/applicants.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "data/staff_rules.h"

namespace {

// In thousands of coins; from the last of these on, each star makes it three fifths more.
double usualPrice(int star) {
    constexpr std::array prices = {3, 9, 26, 60, 100};
    constexpr double dearer = 1.6;
    const int known = std::min(star, static_cast<int>(prices.size()));
    return prices[static_cast<std::size_t>(known) - 1] * std::pow(dearer, star - known);
}

}  // namespace

Price applicantPrice(const EmployeeRow& kind, int star) {
    constexpr double step = 1000;
    Price price = hiringPrice(kind);
    if (star > kind.star)
        price.money =
            std::llround(static_cast<double>(price.money) * usualPrice(star) / usualPrice(kind.star) / step) *
            std::llround(step);
    return price;
}
