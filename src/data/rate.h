// What buffs and activities make of a number: factors in percent, which multiply without being rounded.
//
//     const Rate both = Rate(150) * Rate(200);  // three times as much
#pragma once

class Rate {
 public:
    constexpr Rate() = default;
    constexpr explicit Rate(int percent) : parts_(percent) {}
    friend constexpr Rate operator*(Rate one, Rate other) {
        one.parts_ *= other.parts_;
        one.whole_ *= other.whole_;
        return one;
    }

    // Rounded to the next whole number below, or above.
    constexpr long long down(long long amount) const { return amount * parts_ / whole_; }
    constexpr long long up(long long amount) const { return (amount * parts_ + whole_ - 1) / whole_; }

 private:
    long long parts_ = 100, whole_ = 100;
};
