// The ways out of a hospital that can't pay its daily bill: help, so many times ever, and gems.
#pragma once

inline constexpr int most_supports = 5, gems_for_salaries = 30;
