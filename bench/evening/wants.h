#pragma once

#include <map>

// What the game says of another room of each type, in percent of what is learned, as far as it knows that.
std::map<int, double> foretold();
// What there is to want in the own hospital: many patients or few, each room, upgrade, newcomer and research,
// what it takes of an hour's coins, and what it brings. Whoever lives the hour more often leaves less of a
// gain to luck. Returns how many rooms are felt.
int tellWants(int lives);
