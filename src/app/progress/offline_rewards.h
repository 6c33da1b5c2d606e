#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "data/absence.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// What the hospital has earned while the player was away, as the server has reckoned it.
class OfflineRewards : public SessionModule<OfflineRewards> {
 public:
    void begin();

    std::int64_t seconds() const { return seconds_; }
    // Once, however often the player gets it.
    const Earnings& earnings() const { return earnings_; }
    // Each item, and how much of it the player gets.
    std::vector<std::pair<int, long long>> gains() const;
    // The player has paid to get it twice.
    bool isDoubled() const { return doubled_; }
    int doublingPrice() const { return ::doublingPrice(earnings_.came, level_); }

    // The player doesn't close the hospital meanwhile.
    bool goesOn() const { return goes_on_; }
    void goOn(bool wanted);
    engine::Signal<> mode_changed;

    // For gems.
    void makeDouble();
    void take();

    // Something waits; it has become more; it is the player's. Or it isn't to be had any more.
    engine::Signal<> arrived, doubled, taken, refused;

 private:
    void onOffline(const Value& message);
    void onOfflineReward(const Value& answer);
    void onOfflineMode(const Value& answer);
    void onUseGem(const Value& answer);

    std::int64_t seconds_ = 0;
    int level_ = 1;  // of the hospital
    Earnings earnings_;
    bool doubled_ = false, goes_on_ = true;
    engine::Registration listening_, paying_;
};
