#pragma once

#include <cstdint>

#include "data/absence.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// What the hospital has earned while the player was away. The server tells how long that was; the game
// reckons what came of it, and says so.
class OfflineRewards : public SessionModule<OfflineRewards> {
 public:
    // Once the rooms and the staff are there.
    void begin();

    const Absence& absence() const { return absence_; }
    // Once, however often the player gets it.
    const Earnings& earnings() const { return earnings_; }
    // The player has paid to get it twice.
    bool isDoubled() const { return doubled_; }
    int doublingPrice() const { return ::doublingPrice(earnings_.came, absence_.level); }

    // For gems.
    void makeDouble();
    void take();

    // Something waits; it has become more; it is the player's. Or it isn't to be had any more.
    engine::Signal<> arrived, doubled, taken, refused;

 private:
    void onOffline(const Value& message);
    void onOfflineReward(const Value& answer);
    void onUseGem(const Value& answer);

    Absence absence_;
    Earnings earnings_;
    bool doubled_ = false;
    engine::Registration listening_, paying_;
};
