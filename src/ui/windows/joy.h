#pragma once

#include "engine/geometry.h"

namespace engine {
class Node;
class Veil;
}  // namespace engine

// Rays and confetti behind a card in the middle of the screen, and large enough for the widest.
void addJoy(engine::Veil& veil);
// A handful of it, for a smaller moment.
void throwConfetti(engine::Node& sky, engine::Point from);
