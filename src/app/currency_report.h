#pragma once

#include <cstdint>

#include "app/hospital_info.h"

// Tells the statistics of an iPhone or iPad how coins and gems came or went, and which land cards were used:
// `event` is the reason that the server gave for the change.
void reportChange(HospitalKey key, std::int64_t before, std::int64_t now, int event);
// The wallpapers that cost gems are also sold goods of their own.
void reportWallpaper(int wallpaper);
// The same for land cards that were bought: how many of that colour there are now.
void reportCardsBought(HospitalKey key, std::int64_t now);
