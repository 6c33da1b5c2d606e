// How many patients the player wants. A large house is always full: so it is by the number of places that the
// player has more of them, or fewer. Many bring coins, and from few there is time to learn.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <cstdint>

#include "data/occasion_levels.h"
#include "data/patients.h"

// The house holds so many times the usual number: for who wants more patients, and for those of an emergency.
// Beginners have neither.
inline constexpr double most_patients = 1.45;

// At a pace of 1 it is the usual number, at 0.55 the most.
inline int crowdAt(int hospital_level, double pace = 1) {
    const auto* const flow = PatientFlowRow::of(hospital_level);
    if (!flow) return 0;
    const double usual = hospital_level < emergencies_from_level ? flow->max : flow->max / most_patients;
    return std::min(flow->max, static_cast<int>(std::lround(usual * (2 - pace))));
}

// The time between two patients as a share of the usual one, by the player's choice; -1 lets nobody in.
inline constexpr std::array<double, 7> paces = {0.55, 0.7, 0.85, 1, 1.15, 1.3, -1};
inline constexpr int usual_pace = 4;

inline double paceOf(int choice) {
    return paces[static_cast<std::size_t>(std::clamp(choice, 1, static_cast<int>(paces.size())) - 1)];
}

// A new choice counts as far as the patients have changed: those who came before it are still here for some
// minutes. So nobody gains by choosing anew when they pay.
struct CountedPace {
    double chosen = 1, before = 1;  // what counted when the player chose
    std::int64_t chosen_at = 0;

    double at(std::int64_t now) const {
        constexpr double stay = 300;
        if (chosen < 0) return before;
        const double changed = std::clamp(static_cast<double>(now - chosen_at) / stay, 0., 1.);
        return before + (chosen - before) * changed;
    }
    // The same again changes nothing.
    void choose(double pace, std::int64_t now) {
        if (pace != chosen) *this = {pace, at(now), now};
    }
};

// A small house cures fewer when it is crowded anyway; a large one cures nearly as many more as it lets in.
// From 0 for the one to 1 for the other.
inline double largeness(int hospital_level) {
    constexpr double small_until = 20, large_from = 40;
    return std::clamp((hospital_level - small_until) / (large_from - small_until), 0., 1.);
}

// In a full house, whoever is seen to pays more: so many bring coins everywhere.
inline double feesAt(double pace, int hospital_level) {
    constexpr double in_small_house = 1, in_large_house = 0.4;
    if (pace < 0) return 1;
    return 1 + std::lerp(in_small_house, in_large_house, largeness(hospital_level)) * (1 - pace);
}

// The fewer there are, the more time there is for each, and the more a cure teaches: few bring experience.
inline double lessonsAt(double pace, int hospital_level) {
    constexpr double in_small_house = 0.2, in_large_house = 1;
    if (pace < 0) return 1;
    const double patients = 2 - pace;  // of the usual number, as in crowdAt
    return std::pow(patients, -std::lerp(in_small_house, in_large_house, largeness(hospital_level)));
}
