/*
 * Turns a roll into a slot by taking chances off it until nothing is left.
 */
#include "data/draw.h"

std::optional<std::size_t> drawSlot(std::span<const int> chances, int roll) {
    for (std::size_t slot = 0; slot < chances.size() && chances[slot] != 0; ++slot) {
        roll -= chances[slot];
        // With chances 30 and 20, a roll of 30 draws slot 0, 31 draws slot 1 and 51 nothing.
        if (roll <= 0) return slot;
    }
    return std::nullopt;
}
