#pragma once

#include <vector>

// What the hospital may be in the middle of, so that something else has to wait.
enum class Busy { emergency, summer, editor, stage, tournament, inspector };

// Whether any of these goes on: the first that does is told to the player.
bool isBusy(const std::vector<Busy>& with);
