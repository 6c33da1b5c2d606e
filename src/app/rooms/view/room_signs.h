#pragma once

#include <functional>

#include "engine/node.h"

// What hovers over a room to tell something. Each is a child of the room's picture until somebody removes it.
namespace room_signs {

// The room's level; it sparkles when the next one can be had.
engine::Node& level(engine::Node& room, int level, bool sparkles, engine::Point place);
// Nobody works here: 1 no doctor, 2 no nurse. Without anything that a tap could do, it holds still.
engine::Node& staffAbsent(engine::Node& room, int staff, std::function<void()> tapped);
// A bed in intensive care, and the button that ends it.
engine::Node& stopCare(engine::Node& room, engine::Point bed, std::function<void()> stopped);

}  // namespace room_signs
