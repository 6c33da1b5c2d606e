/*
 * Takes the lowest salary on the job's recruiting list, but at least 4000, which also serves for
 * an empty list.
 */
#include "app/progress/wages.h"

#include <algorithm>

#include "app/staff/staff_roster.h"

int wageSetAside(int job) {
    // Whoever asks for more has a star more.
    constexpr int most_with_one_star = 4000;
    const auto listed = StaffRoster::getInstance().getRecruitListByType(job);
    const auto cheapest = std::ranges::min_element(listed, {}, &EmployeeRow::salary);
    // A cheapest of 3000 gives 4000, one of 5200 gives 5200.
    return cheapest == listed.end() ? most_with_one_star : std::max(most_with_one_star, (*cheapest)->salary);
}
