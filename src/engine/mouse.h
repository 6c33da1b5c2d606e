#pragma once

namespace engine {

// The mouse is a finger, too. Those of a touch screen come after it: their own ids may begin with 0.
constexpr int mouse = 0, first_finger = 1;

}  // namespace engine
