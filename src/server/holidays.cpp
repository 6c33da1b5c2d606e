/*
 * Gives the dates of feasts that fall on another day each year. Easter is calculated from the year
 * alone, while the lunar new year and mid-autumn are looked up in tables with one entry a year. A
 * year outside the tables gives nothing.
 */
#include "server/holidays.h"

#include <cstddef>
#include <iterator>

namespace server {
namespace {

using namespace std::chrono;

constexpr int first_year = 2023;

struct Day {
    unsigned month, day;
};
// The position is the year: {2, 10} at index 1 belongs to first_year + 1, 2024. Entries can only
// be added at the end.
constexpr Day lunar_new_years[] = {{1, 22}, {2, 10}, {1, 29}, {2, 17}, {2, 6},  {1, 26}, {2, 13},
                                   {2, 3},  {1, 23}, {2, 11}, {1, 31}, {2, 19}, {2, 8},  {1, 28},
                                   {2, 15}, {2, 4},  {1, 24}, {2, 12}, {2, 1},  {1, 22}, {2, 10},
                                   {1, 30}, {2, 17}, {2, 6},  {1, 26}, {2, 14}, {2, 2},  {1, 23}};
constexpr Day mid_autumns[] = {{9, 29}, {9, 17}, {10, 6}, {9, 25}, {9, 15}, {10, 3}, {9, 22},
                               {9, 12}, {10, 1}, {9, 19}, {9, 8},  {9, 27}, {9, 16}, {10, 4},
                               {9, 24}, {9, 13}, {10, 2}, {9, 20}, {9, 10}, {9, 28}, {9, 17},
                               {10, 5}, {9, 25}, {9, 15}, {10, 4}, {9, 22}, {9, 11}, {9, 30}};

template <std::size_t Years>
std::optional<sys_days> dayIn(const Day (&days)[Years], int in_year) {
    // Has to come before the subtraction below, whose result is used as an index.
    if (in_year < first_year || in_year >= first_year + static_cast<int>(Years)) return std::nullopt;
    const Day& found = days[in_year - first_year];
    return sys_days(year(in_year) / month(found.month) / day(found.day));
}

}  // namespace

// The Sunday after the first full moon of spring, as the church reckons it: the anonymous rule of 1876.
sys_days easterSunday(int in_year) {
    const int golden = in_year % 19, century = in_year / 100, rest = in_year % 100;
    const int correction = (century - (century + 8) / 25 + 1) / 3;
    const int moon = (19 * golden + century - century / 4 - correction + 15) % 30;
    const int sunday = (32 + 2 * (century % 4) + 2 * (rest / 4) - moon - rest % 4) % 7;
    const int late = (golden + 11 * moon + 22 * sunday) / 451;
    // For 2024 moon is 4, sunday 5 and late 0, which makes 123: 123 / 31 is month 3 and 123 % 31 +
    // 1 is day 31, so March 31.
    const int since_march = moon + sunday - 7 * late + 114;
    return sys_days(year(in_year) / month(static_cast<unsigned>(since_march / 31)) /
                    day(static_cast<unsigned>(since_march % 31 + 1)));
}

std::optional<sys_days> lunarNewYear(int in_year) {
    return dayIn(lunar_new_years, in_year);
}

std::optional<sys_days> midAutumn(int in_year) {
    return dayIn(mid_autumns, in_year);
}

}  // namespace server
