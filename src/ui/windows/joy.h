#pragma once

namespace engine {
class Veil;
}

// Rays and confetti behind a card in the middle of the screen, and large enough for the widest.
void addJoy(engine::Veil& veil);
