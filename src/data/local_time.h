#pragma once

#include <cstdint>
#include <ctime>

// A moment as the clocks on the wall show it where the device is by now.
inline std::tm localTime(std::int64_t time) {
    const auto when = static_cast<std::time_t>(time);
    std::tm parts{};
    // A game that was open on a journey would stay in the zone in which it began.
    ::tzset();
    ::localtime_r(&when, &parts);
    return parts;
}
