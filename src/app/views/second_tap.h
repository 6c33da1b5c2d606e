#pragma once

#include <optional>

// Gems are spent with the second tap on the same thing: the first one only says so, and a double tap is one.
// The next purchase takes two taps again.
//
//     if (second_tap_.on(wallpaper)) buy(wallpaper);
class SecondTap {
 public:
    bool on(int thing = 0);
    // What was tapped isn't on the screen any more.
    void forget() { tapped_.reset(); }

 private:
    std::optional<int> tapped_;
    double asked_ = 0;
};
