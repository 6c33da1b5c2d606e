// Who looks for work in a hospital: a list for each profession, and new ones every hour or for gems.
#pragma once

inline constexpr int applicants_in_list = 6;
inline constexpr int seconds_between_lists = 3600, new_lists_price = 20;
