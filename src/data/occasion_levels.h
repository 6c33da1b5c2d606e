// From which hospital level on players hear of what runs for everybody: whoever is below couldn't use it.
#pragma once

#include "data/perks.h"

// Before that, the hospital's first patients are enough.
inline constexpr int seasons_from_level = 2;

// From there on the ambulance brings batches, and two members of staff can swap their experience.
inline constexpr int emergencies_from_level = 6, swaps_from_level = 30;

constexpr bool isOfUse(int activity, int hospital_level) {
    switch (activity) {
        case perk::emergency_rewards:
            return hospital_level >= emergencies_from_level;
        case perk::experience_price:
            return hospital_level >= swaps_from_level;
        default:
            return hospital_level >= perk::activities_from_level;
    }
}
