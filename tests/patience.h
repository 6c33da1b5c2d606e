#pragma once

#include <chrono>

// When a test gives up on something that works beside it, such as the other end of a connection. Only what
// hangs takes so long, however busy the machine is.
inline std::chrono::steady_clock::time_point endOfPatience() {
    return std::chrono::steady_clock::now() + std::chrono::minutes(5);
}
