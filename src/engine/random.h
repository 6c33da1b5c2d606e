#pragma once

#include <cstdint>
#include <random>

namespace engine {

// The one source of chance, seeded by whoever starts the engine: a test gets the same game each time.
class Random {
 public:
    explicit Random(std::uint64_t seed) : generator_(seed) {}

    // A whole number from low to high, both included.
    int between(int low, int high) {
        return low >= high ? low : std::uniform_int_distribution<int>(low, high)(generator_);
    }
    // From 0 up to, but not including, 1.
    double fraction() { return std::uniform_real_distribution<double>(0, 1)(generator_); }

 private:
    std::mt19937_64 generator_;
};

}  // namespace engine
