#pragma once

#include <algorithm>
#include <chrono>

// How long a test waits for something that may never come: some seconds in which nothing happens.
//
//     for (Patience patience; !reached(); work()) {
//         if (patience.ends()) return false;
//     }
//
// A pause of the test itself counts for little: on a busy machine it hardly runs, and neither does what it
// waits for.
class Patience {
 public:
    // Asked in each round. `busy`: something is still under way beside the test.
    bool ends(bool busy = false) {
        using namespace std::chrono_literals;
        const auto now = Clock::now();
        silence_ = busy ? 0s : silence_ + std::min<Clock::duration>(now - last_, 10ms);
        last_ = now;
        return silence_ > 5s || now - begun_ > 5min;
    }

 private:
    using Clock = std::chrono::steady_clock;
    const Clock::time_point begun_ = Clock::now();
    Clock::time_point last_ = begun_;
    Clock::duration silence_{};
};
