// What the hospital learns from its cures: each room on the patient's way has a share in it, by its level and
// by the stars of whoever works there. Of each kind only the best room counts.
#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "hospital/hospital.h"

namespace hospital {

// In one cure, in hundredths of a point.
struct Share {
    std::int64_t own = 0, best_other = 0;  // of its kind

    bool counts() const { return own >= best_other; }
    std::int64_t of_its_kind() const { return counts() ? own : best_other; }
};
// As if the room had this level, and somebody with so many stars in it.
Share shareOf(const Hospital& hospital, const Room& room, int level, int star);

// The stars that a room counts with: of whoever is in it, or has it as their own. In an empty one whoever
// comes next will be as good as most.
int starsIn(const Hospital& hospital, const Room& room);

// Of a hundred patients who come to a hospital of this level, those who will be cured, by the type of each
// room on their way. The chance of a cure is from 0 to 1.
std::map<int, double> curedOfHundred(int hospital_level, const std::function<double(int disease)>& chance);

}  // namespace hospital
