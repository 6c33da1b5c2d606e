#pragma once

namespace interfaces {

// What the player has achieved, for those who show it beside a name.
class AchievementView {
 public:
    // The player's face, by its number from 1.
    virtual int getHead() = 0;
    // All points so far: they bring the medals.
    virtual int points() = 0;

 protected:
    ~AchievementView() = default;
};

}  // namespace interfaces
