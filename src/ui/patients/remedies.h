#pragma once

#include <functional>
#include <optional>

#include "app/contests/setbacks.h"
#include "data/leave_reason.h"

namespace engine {
class Button;
class Panel;
}  // namespace engine

// What would have helped somebody who has left, and where the player can do something about it.

// Opens that window. Nothing where the player can't do anything.
std::function<void()> remedyFor(LeaveReason why, int room_type, int disease);

// The button that does so, and then calls `leave`; hidden where there is nothing to do.
void offerRemedy(engine::Button& button, LeaveReason why, int room_type, int disease,
                 std::function<void()> leave);

// In a contest: fills the layout's "words", and the "remedy" that leads there. `leave` closes the card that
// says so. When all went well, there is nothing to see.
void showSetback(engine::Panel& setback, const std::optional<Setbacks::Worst>& worst,
                 std::function<void()> leave);
