#pragma once

#include <functional>

// The hospital has a level: from now on its time counts, unless it does already.
void startLevelTimer(int level);

// The hospital has reached a new level: shows the star, presents what is new, and fetches what the server has
// ready from that level on. `landed` is called when the star has landed.
void levelUp(int before, int level, std::function<void()> landed);
