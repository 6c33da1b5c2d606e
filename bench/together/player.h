#pragma once

#include "together/evening.h"

// Plays until bedtime, and then looks whether everything is as the game knew it. What happens stands in the
// journal of the game, a line for each event: journal.h reads it.
void playTogether(const Together& evening, int game);
