/*
 * Builds the guests' rules for a summer run: which kinds can come, how a star level splits into
 * trait levels, and whether a given guest obeys both. mayCome compares against the very lists that
 * kindsAt and traitLevels give, so a change there changes what is accepted.
 */
#include "data/summer.h"

#include <algorithm>

#include "data/care_rules.h"
#include "data/patients.h"

namespace summer {

std::string nameOfGuest(int number) {
    return "summer_" + std::to_string(number);
}

std::vector<int> kindsAt(int hospital_level) {
    constexpr int instead = 306000, slots = 25;
    std::vector<int> kinds;
    for (int roll = 1; roll <= 100; ++roll) {
        // Taking each roll from 1 to 100 once turns the odds of a draw into how often a kind
        // stands in the list.
        const int kind = drawKind(hospital_level, slots, roll);
        if (kind != important_patient) kinds.push_back(kind ? kind : instead);
    }
    return kinds.empty() ? std::vector{instead} : kinds;
}

std::vector<int> traitLevels(int star) {
    constexpr int highest = 3;
    std::vector<int> levels;
    // Star 7 gives 3, 3, 1: full levels first, the rest last.
    for (int left = std::clamp(star, 1, highest_star); left > 0; left -= highest)
        levels.push_back(std::min(left, highest));
    return levels;
}

bool mayCome(const Guest& guest, int hospital_level, int star) {
    std::vector<int> levels;
    for (const auto& [trait, level] : guest.traits) {
        if (!AffixRow::get(trait)) return false;
        levels.push_back(level);
    }
    // The map is ordered by trait, not by level, so the levels are sorted downwards to match
    // traitLevels. The comparison also settles how many traits there must be.
    std::ranges::sort(levels, std::greater());
    return levels == traitLevels(star) && std::ranges::count(kindsAt(hospital_level), guest.kind) > 0;
}

}  // namespace summer
