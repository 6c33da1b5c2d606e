#pragma once

#include <algorithm>
#include <cstdint>

namespace engine {

// The one clock. Only the frame loop moves it, and a test turns it by hand; nothing else reads the system's
// time.
class Clock {
 public:
    explicit Clock(std::int64_t startDate = 0) : startDate_(startDate) {}

    // Seconds since the start of the program.
    double now() const { return now_; }
    // The device's date, in seconds since 1970.
    double date() const { return static_cast<double>(startDate_) + now_; }

    // Which frame this is: what happened in an earlier one has a lower number.
    std::uint64_t frame() const { return frame_; }

    void advance(double seconds) {
        now_ += seconds;
        ++frame_;
    }

    // Which part of a frame the device has had to spare lately: 1 for all of it. What can wait takes no more
    // than that, so that a slow one doesn't stutter.
    double spare() const { return spare_; }
    void worked(double part_of_frame) {
        constexpr double latest = 0.125;
        spare_ += latest * (std::max(0., 1 - part_of_frame) - spare_);
    }

 private:
    std::int64_t startDate_;
    double now_ = 0, spare_ = 1;
    std::uint64_t frame_ = 0;
};

}  // namespace engine
