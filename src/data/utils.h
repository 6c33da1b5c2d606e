#pragma once

#include <cstdint>
#include <string>

// The picture of something that the player owns, by its item id: a file name without its folder, empty for
// what has none (prestige, for one).
std::string getIconLst(int item_id);

// A duration as players read it, such as "1d 2h": its two largest parts, or all of them with `full`. Parts
// that are 0 are left out, so no time at all is an empty text.
std::string formatTime(std::int64_t seconds, bool full = false);
