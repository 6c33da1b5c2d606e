#pragma once

#include <cstdint>

namespace interfaces {

// The chain of goals. It hears of what the player achieves.
class StageTarget {
 public:
    virtual void Init() = 0;
    virtual void RequestCurrentTargetInfo() = 0;
    virtual void HospitalLevelChanged(int level) = 0;
    virtual void HospitalCashChanged(std::int64_t money) = 0;
    virtual void AcquireBox(int box_level) = 0;
    virtual void UnionGetScore(int gain) = 0;

 protected:
    ~StageTarget() = default;
};

}  // namespace interfaces
