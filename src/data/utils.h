// How things are shown to players wherever they meet them.
#pragma once

#include <cstdint>
#include <string>

// The picture of something that the player owns, by its item id: a file name without its folder, empty for
// what has none (prestige, for one).
std::string iconOf(int item_id);

// A number as players read it: 9500, 12,500 and 5,000,000. In filled-in texts it looks so by itself.
std::string formatNumber(std::int64_t number);
// "9.5" as the language writes it: "9.5", "9,5".
std::string asDecimal(std::string number);
// "12.5" in percent, as the language writes it: "12.5%", "12,5 %".
std::string asPercent(std::string number);
inline std::string asPercent(std::int64_t number) {
    return asPercent(std::to_string(number));
}

// How long something takes or is still to last, as players read it everywhere: "10 s", "1 min", "1 h 30 min",
// "24 h", "3 d 4 h", and nothing where there is no time. It has at most two units, one below the other;
// `full` goes on to the seconds. Only where time visibly runs is there a clock instead.
std::string formatTime(std::int64_t seconds, bool full = false);
// "01:01:01" for 3661 seconds; the hours go on after 24.
std::string clockText(int seconds);
// The day of a moment, by the days of the device: "2026-12-24".
std::string formatDate(std::int64_t time);
// How long ago something was, in one unit: "1 min" at least.
std::string formatAge(std::int64_t seconds);
