#pragma once

// The hospital's level, as this device has seen it last, be it before the game was closed; 0 before the first
// one.
int knownLevel();
void knowLevel(int level);
