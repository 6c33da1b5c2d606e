#pragma once

#include <map>
#include <optional>
#include <string>

#include "data/seasons.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// Which events of the year run, by the server's word and clock.
class Seasons : public SessionModule<Seasons> {
 public:
    void begin();

    SeasonPhase phase(Season season) const;
    bool runs(Season season) const { return phase(season) == SeasonPhase::running; }
    // Until it is over, never below 0.
    int secondsLeft(Season season) const;
    // Until what was collected can't be spent any more.
    int secondsToSpend(Season season) const;
    // What its window says of that: "Ends in 3 days 2 h", or that it is over.
    std::string timeText(Season season) const;
    // The one that stands on the map: one that runs before one that is over.
    std::optional<Season> onShow() const;
    // And one that is over meanwhile, while what it brought can still be spent.
    std::optional<Season> besides() const;

    // One has begun, is over, or is gone for good.
    engine::Signal<> changed;

 private:
    template <Season season>
    void hear(const Value& message);
    void look();

    std::map<Season, SeasonTimes> times_;
    std::map<Season, SeasonPhase> phases_;
    engine::Registration listening_, ticking_;
};
