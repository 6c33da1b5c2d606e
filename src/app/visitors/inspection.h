// What an inspector makes of a hospital: pure rules.
#pragma once

#include <array>
#include <cstddef>

#include "hospital/hospital.h"

struct VerdictRow;

// In the order of their rows in the inspector's table.
enum class Criterion : std::size_t {
    litter,
    plants,
    droppings,
    warmth,
    staff_on_duty,
    idle_patients,
    deaths,
    departures,
    dismissals,
};

// All in tenths of a point.
struct Inspection {
    static constexpr int first_score = 80, best = 100;

    int score = first_score;
    std::array<int, 9> changes{};

    void add(Criterion criterion, int tenths);
    // The worst that the criterion has: a death, a room without staff.
    void blame(Criterion criterion);
    // Has a look at everything that can be counted.
    void lookAround(const hospital::Hospital& hospital);

    // What the report says: 0 to 100.
    int result() const;
    const VerdictRow& verdict() const;
};
