#pragma once

#include "data/prices.h"
#include "engine/widgets/panel.h"

// What the build menu sells besides rooms: devices, which the player then places on the map, and runes, which
// work at once.

// While an activity runs, they cost less.
Price devicePrice(int device);
Price runePrice(int rune);
// How many of a rune the player has in the bag: those cost nothing.
int runesHeld(int rune);

// Both ask for whatever is missing first, and close the menu when the player has what was wanted.
void buyDevice(int device);
void useRune(engine::Panel& menu, int rune);
