// How the tournament is shown, wherever it is.
#pragma once

#include <string>

// From 1 to 5: its name, that of its match, and its shield.
int nameOfTier(int tier);
int matchOfTier(int tier);
std::string shieldOf(int tier, bool large = false);

// The box for so many points of a match.
std::string boxFor(int score);

int nameOfDoor(int door);
// "82%", and "--" before anybody has gone.
std::string cureRate(int cured, int gone);
