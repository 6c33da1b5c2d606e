#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>

#include "engine/random.h"

namespace server {

// Gems hang on it, and whoever could work out what comes next would play for that alone. So it comes from
// where nobody can foresee it. A seed gives the same chances each time: that is for tests.
class Chance {
 public:
    explicit Chance(std::optional<std::uint64_t> seed = {});

    // A whole number from low to high, both included, each as likely as the others.
    int between(int low, int high);
    // One of a list that isn't empty, each as likely as the others.
    template <class List>
    auto oneOf(const List& list) {
        return list[static_cast<std::size_t>(between(0, static_cast<int>(list.size()) - 1))];
    }

 private:
    std::optional<engine::Random> seeded_;
};

}  // namespace server
