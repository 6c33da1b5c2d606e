#pragma once

#include <functional>

#include "engine/registration.h"

// What the hospital may be in the middle of, so that something else has to wait. Windows ask isBusy
// (ui/windows/busy.h), which tells the player too.
enum class Busy { emergency, summer, editor, stage, tournament, inspector, union_quest };

bool goesOn(Busy what);

// Whoever brings it says whether it goes on, for as long as this is kept.
[[nodiscard]] engine::Registration answerFor(Busy what, std::function<bool()> goes_on);
