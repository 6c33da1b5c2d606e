#include "data/applicants.h"

#include <cmath>

#include "data/staff_rules.h"

// The stars of the kind say how somebody compares with most colleagues, and so what they bring. The others
// come with the hospital, whose upgrades cost more, too.
Price applicantPrice(const EmployeeRow& kind, int star) {
    constexpr double dearer = 1.12, step = 1000;
    Price price = hiringPrice(kind);
    if (star > kind.star)
        price.money =
            std::llround(static_cast<double>(price.money) * std::pow(dearer, star - kind.star) / step) *
            std::llround(step);
    return price;
}
