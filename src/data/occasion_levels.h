// From which hospital level on players hear of what runs for everybody: whoever is below couldn't use it.
#pragma once

#include "data/perks.h"

// Before that, the hospital's first patients are enough.
inline constexpr int seasons_from_level = 2;

// From there on two members of staff can swap their experience.
inline constexpr int swaps_from_level = 30;

constexpr bool isOfUse(int activity, int hospital_level) {
    return hospital_level >=
           (activity == perk::experience_price ? swaps_from_level : perk::activities_from_level);
}
