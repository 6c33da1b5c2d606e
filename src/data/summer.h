// A run of the summer event: ten patients at once, whose traits are as hard as the player has chosen.
#pragma once

#include <map>
#include <string>
#include <vector>

namespace summer {

inline constexpr int highest_star = 12;
inline constexpr int patients = 10;
inline constexpr int runs_a_day = 3;

struct Guest {
    int kind = 0;  // of patient
    std::map<int, int> traits;

    bool operator==(const Guest&) const = default;
};

// "summer_1" to "summer_10": so the game and the server call them.
std::string nameOfGuest(int number);

// A hundred kinds of patient, of which one comes: as many of each as the hospital's level sends in percent.
std::vector<int> kindsAt(int hospital_level);
// The levels of a guest's traits. Together they are the star level.
std::vector<int> traitLevels(int star);

// Whether such a guest can come to this hospital in a run of this level.
bool mayCome(const Guest& guest, int hospital_level, int star);

}  // namespace summer
