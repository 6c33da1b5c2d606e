#pragma once

#include <cstdint>

// The game loads anew because its device has woken.
struct Woken {
    // Since when it has slept, by the server's clock; 0 otherwise.
    std::int64_t asleep = 0;
};
