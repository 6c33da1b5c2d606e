#pragma once

#include <functional>
#include <vector>

#include "engine/registration.h"

// What the hospital may be in the middle of, so that something else has to wait.
enum class Busy { emergency, summer, editor, stage, tournament, inspector, union_quest };

bool goesOn(Busy what);
// Whether any of these goes on. The player reads what has to be over first.
bool isBusy(const std::vector<Busy>& with);

// Whoever brings it says whether it goes on, for as long as this is kept.
[[nodiscard]] engine::Registration answerFor(Busy what, std::function<bool()> goes_on);
