// The heads that players can choose to be seen with, by their numbers from 1. Most of them are unlocked by an
// achievement, which names the head's picture.
#pragma once

#include <string>

struct AchievementRow;

inline constexpr int heads = 124;

// For a number that there isn't, the first one.
std::string fileOfHead(int head);

// What has to be achieved for it; null for those that everybody has.
const AchievementRow* achievementOfHead(int head);
