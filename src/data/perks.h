// What goes better for a while: by boosters from the bag, and by the activities of an event. Game and server
// look up here which of them change the same thing.
#pragma once

#include "data/rate.h"

// Their numbers, in RuneRow and BuffRow; 0 for none.
struct Perk {
    int booster = 0, other_booster = 0, activity = 0;

    // All of them together. `percent` tells of a number how strong it is now.
    template <class Percent>
    Rate rate(Percent percent) const {
        Rate all;
        for (const int number : {booster, other_booster, activity}) {
            if (number) all = all * Rate(percent(number));
        }
        return all;
    }
};

namespace perk {

// --- These change something by a rate.

inline constexpr Perk fees{451, 458, 89001}, working_time{452, 463, 89002}, lessons{453, 464, 89003},
    time_between_patients{454, 0, 89006}, walking_time{456, 465}, cure{461, 462}, rest{.activity = 89016},
    finds{.activity = 89008};

// --- These add some points: to a cure, to energy and morale, and to the mood of patients.

inline constexpr Perk more_cure{.activity = 89015}, energy{.activity = 89017}, morale{457, 459, 89017},
    cheer{.activity = 89024}, laughter{455};
// Percent that a step takes less.
inline constexpr Perk short_steps{.activity = 89018};

// --- Activities by which something pays more or costs less, in percent.

inline constexpr int emergency_rewards = 89004, quest_rewards = 89005, device_price = 89007,
                     booster_price = 89010, builder_price = 89011, officer_price = 89012, car_price = 89013,
                     experience_price = 89014, offer_price = 89009;
// Smaller hospitals don't have them yet.
inline constexpr int activities_from_level = 5;
// While it runs, cars rest half as long.
inline constexpr int car_rest = 89022;

}  // namespace perk
