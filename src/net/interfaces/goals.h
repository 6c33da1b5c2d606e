#pragma once

#include <cstdint>

namespace interfaces {

// The chain of goals. It hears of what the player achieves.
class Goals {
 public:
    virtual void begin() = 0;
    virtual void requestCurrentTargetInfo() = 0;
    virtual void hospitalLevelChanged(int level) = 0;
    virtual void hospitalCashChanged(std::int64_t money) = 0;
    virtual void acquireBox(int box_level) = 0;
    virtual void unionGetScore(int gain) = 0;

 protected:
    ~Goals() = default;
};

}  // namespace interfaces
