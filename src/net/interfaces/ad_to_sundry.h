#pragma once

namespace interfaces {

// Rewarded videos, and the shop for ad tickets. There are two places to watch one: 1 the shop, 2 the map.
class adToSundry {
 public:
    virtual void toShowAd(int position) = 0;
    virtual void toGainReward(int position) = 0;
    // The number of ad tickets changed.
    virtual void update() = 0;

 protected:
    ~adToSundry() = default;
};

}  // namespace interfaces
