/*
 * Draws whole numbers from libsodium's generator, or from a seeded engine::Random that repeats
 * itself; the constructor settles which.
 */
#include "server/chance.h"

#include <sodium.h>

#include <stdexcept>

namespace server {

Chance::Chance(std::optional<std::uint64_t> seed) {
    if (sodium_init() < 0) throw std::runtime_error("this machine has no source of chance");
    if (seed) seeded_.emplace(*seed);
}

int Chance::between(int low, int high) {
    if (seeded_) return seeded_->between(low, high);
    if (low >= high) return low;
    // From -2 to 3 the unsigned difference is 5, so count is 6 and the draw adds 0 to 5.
    const auto count = static_cast<std::uint32_t>(high) - static_cast<std::uint32_t>(low) + 1;
    return static_cast<int>(low + std::int64_t{randombytes_uniform(count)});
}

}  // namespace server
