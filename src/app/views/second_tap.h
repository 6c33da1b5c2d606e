#pragma once

#include <optional>

// Gems are spent with the second tap on the same thing: the first one only says so.
//
//     if (!second_tap_.on(wallpaper)) return;
class SecondTap {
 public:
    bool on(int thing = 0);
    // After a purchase, the next one takes two taps again.
    void forget() { tapped_.reset(); }

 private:
    std::optional<int> tapped_;
};
