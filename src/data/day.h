#pragma once

inline constexpr int seconds_a_day = 86400;
