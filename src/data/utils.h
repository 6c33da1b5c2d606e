#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>

// The picture of something that the player owns, by its item id: a file name without its folder, empty for
// what has none (prestige, for one).
std::string getIconLst(int item_id);

// A duration as players read it, such as "1d 2h": its two largest parts, or all of them with `full`. Parts
// that are 0 are left out, so no time at all is an empty text.
std::string formatTime(std::int64_t seconds, bool full = false);

// What a roll from 1 to 100 draws when the slots have these chances in percent: they count up to the first 0.
// Nothing when the roll lies beyond them.
std::optional<std::size_t> drawSlot(std::span<const int> chances, int roll);
