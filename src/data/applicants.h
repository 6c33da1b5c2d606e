// Who looks for work in a hospital: a list for each profession, and new ones every hour or for gems.
#pragma once

#include "data/prices.h"
#include "data/staff.h"

// What somebody asks for who has more stars than others of their kind.
Price applicantPrice(const EmployeeRow& kind, int star);

inline constexpr int applicants_in_list = 6;
inline constexpr int seconds_between_lists = 3600, new_lists_price = 20;
