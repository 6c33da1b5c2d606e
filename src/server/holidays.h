// Days that move from year to year.
#pragma once

#include <chrono>
#include <optional>

namespace server {

std::chrono::sys_days easterSunday(int year);

// By the lunar calendar, known from 2023 to 2050.
std::optional<std::chrono::sys_days> lunarNewYear(int year);
std::optional<std::chrono::sys_days> midAutumn(int year);

}  // namespace server
