#pragma once

#include <cstddef>
#include <cstdint>
#include <random>

namespace engine {

// The one source of chance, seeded by whoever starts the engine: a test gets the same game each time,
// whatever compiler built it. The standard fixes what the generator gives, but not what the library's
// distributions make of it, so the numbers are shaped here.
class Random {
 public:
    explicit Random(std::uint64_t seed) : generator_(seed) {}

    // A whole number from low to high, both included, each as likely as the others.
    int between(int low, int high) {
        if (low >= high) return low;
        const std::uint64_t count = static_cast<std::uint64_t>(std::int64_t{high} - low) + 1;
        // The upper half of the product is the answer. Where the lower half is so small, some answers would
        // have one chance more than others.
        const std::uint64_t unfair = ((std::uint64_t{1} << 32) - count) % count;
        std::uint64_t product = 0;
        do {
            product = (generator_() >> 32) * count;
        } while ((product & 0xffff'ffff) < unfair);
        return static_cast<int>(low + static_cast<std::int64_t>(product >> 32));
    }
    // Whether something happens that does so in this many of a hundred cases.
    bool happens(int percent) { return between(1, 100) <= percent; }
    // One of a list that isn't empty, each as likely as the others.
    template <class List>
    auto oneOf(const List& list) {
        return list[static_cast<std::size_t>(between(0, static_cast<int>(list.size()) - 1))];
    }
    // From 0 up to, but not including, 1.
    double fraction() { return static_cast<double>(generator_() >> 11) * 0x1p-53; }

 private:
    std::mt19937_64 generator_;
};

}  // namespace engine
