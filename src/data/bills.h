// The ways out of a hospital that can't pay its daily bill: help, so many times ever, and gems.
#pragma once

// The bill takes so much of what patients have paid since the last one.
inline constexpr int percent_of_fees = 15;

inline constexpr int most_supports = 5, gems_for_salaries = 30;
