#pragma once

#include <algorithm>

namespace server {

// So much at once, and so much more with each second.
class Allowance {
 public:
    Allowance(double at_once, double a_second) : most_(at_once), a_second_(a_second), left_(at_once) {}

    // False when it doesn't suffice; then nothing is taken.
    bool take(double amount, double now) {
        const double left = leftAt(now);
        if (left < amount) return false;
        left_ = left - amount;
        since_ = now;
        return true;
    }
    // What was taken turns out to be free.
    void give(double amount) { left_ += amount; }
    bool isFull(double now) const { return leftAt(now) == most_; }

 private:
    double leftAt(double now) const {
        return std::min(most_, left_ + std::max(0., now - since_) * a_second_);
    }

    double most_, a_second_, left_;
    double since_ = 0;
};

}  // namespace server
