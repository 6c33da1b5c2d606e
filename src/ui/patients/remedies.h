#pragma once

#include <functional>
#include <optional>

#include "app/contests/setbacks.h"
#include "data/leave_reason.h"

namespace engine {
class Panel;
}

// What would have helped somebody who has left, and where the player can do something about it.

// Opens that window. Nothing where the player can't do anything.
std::function<void()> remedyFor(LeaveReason why, int room_type, int disease);

// In a contest: fills the layout's "words", and the "remedy" that leads there. `leave` closes the card that
// says so. When all went well, there is nothing to see.
void showSetback(engine::Panel& setback, const std::optional<Setbacks::Worst>& worst,
                 std::function<void()> leave);
