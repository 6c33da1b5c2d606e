#pragma once

namespace interfaces {

struct AdStatus {
    enum class Change { none, ready, rewarded, received };
    Change change = Change::none;
    // With `ready`: how many were watched today, for gems and in the shop.
    int watched_for_gems = 0;
    int watched_in_shop = 0;
    // With `rewarded` and `received`: 1 the shop, 2 the map.
    int position = 0;
};

// Where the map offers rewarded videos.
class VideoRewardMgr {
 public:
    virtual void updateAdStatus(const AdStatus& status) = 0;

 protected:
    ~VideoRewardMgr() = default;
};

}  // namespace interfaces
