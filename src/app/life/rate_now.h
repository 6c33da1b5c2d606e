#pragma once

#include "app/life/on_show.h"
#include "data/perks.h"

// What boosters and events make of something just now, so that a window promises what the player will get.
inline Rate rateNow(const Perk& perk) {
    const auto* const hospital = OnShow::getInstance().hospital();
    return hospital ? hospital->conditions.rate(perk) : Rate();
}
