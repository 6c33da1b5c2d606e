#pragma once

namespace interfaces {

// The shop for ad tickets.
class FilmRewards {
 public:
    // The number of ad tickets changed.
    virtual void update() = 0;

 protected:
    ~FilmRewards() = default;
};

}  // namespace interfaces
