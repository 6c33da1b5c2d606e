// How the tables draw by chance.
#pragma once

#include <cstddef>
#include <optional>
#include <span>

// What a roll from 1 to 100 draws when the slots have these chances in percent: they count up to the first 0.
// Nothing when the roll lies beyond them.
std::optional<std::size_t> drawSlot(std::span<const int> chances, int roll);
