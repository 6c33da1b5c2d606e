#pragma once

#include <cstdint>
#include <map>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// What is better or cheaper for everybody for a few days, as the server tells it. Who reckons with one asks
// for its strength: the numbers stand in data/perks.h.
//
//     priceIn(gem_item, price, BonusDays::getInstance().rate(perk::booster_price))
class BonusDays : public SessionModule<BonusDays> {
 public:
    // The rooms of the own hospital stand: listens, and asks what goes on.
    void begin();

    struct Activity {
        int id = 0;
        std::int64_t start_time = 0, stop_time = 0;
        int rate = 0;
    };
    const std::map<int, Activity>& running() const { return running_; }
    // In percent: 100 while it doesn't run.
    int rate(int id) const;
    // Others run now.
    engine::Signal<> changed;

 private:
    void onCarnivalList(const Value& answer);
    void onCheckCarnival(const Value& message);
    void ask();

    std::map<int, Activity> running_;
    bool knows_ = false;  // what runs
    engine::Registration listening_, levels_, conditions_, refusals_;
};
