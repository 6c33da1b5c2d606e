/*
 * Turns tiers, doors and scores of the tournament into text numbers, picture paths and a rate.
 */
#include "ui/contests/arena_facts.h"

#include "data/tournament.h"
#include "data/utils.h"

namespace {

constexpr const char* metals[] = {"qingtong", "silvericon", "gold", "platinum", "diamond"};

}  // namespace

int nameOfTier(int tier) {
    constexpr int bronze = 630017;
    return bronze + tier - 1;
}

int matchOfTier(int tier) {
    constexpr int bronze_cup = 630023;
    return bronze_cup + tier - 1;
}

// Tier 3, large, gives "jjc/jjc_2_gold_big.png"; the tier must be 1 to 5.
std::string shieldOf(int tier, bool large) {
    return std::string("jjc/jjc_2_") + metals[tier - 1] + (large ? "_big.png" : "_small.png");
}

std::string boxFor(int score) {
    const int box = score >= tournament::boxes[2] ? 3 : score >= tournament::boxes[1] ? 2 : 1;
    return "jjc/jjc_point_reward_" + std::to_string(box) + ".png";
}

int nameOfDoor(int door) {
    constexpr int first = 630036;
    return first + door - 1;
}

std::string cureRate(int cured, int gone) {
    // Whole numbers round down: 2 of 3 gives 66.
    return gone ? asPercent(100 * cured / gone) : "--";
}
