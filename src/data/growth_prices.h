// What it takes to let staff grow, most of it gems, for the game's buttons and the server's till alike.
#pragma once

// Two members of staff swap their experience: the farther their stars are apart, the more gems it takes. An
// activity may change that to a rate in percent.
int swapPrice(int star, int other_star, int rate = 100);

// A line of equipment can be polished ten times at once from this hospital level on.
inline constexpr int ten_polishes_from_level = 15;

// Each of the ten can be the best of so many, and then costs as much.
inline constexpr int thorough_polishing = 30;

// A colleague's new name.
inline constexpr int member_name_price = 10;

// Missing crystals, where a shop's rules allow no other way to them.
long long gemsForCrystals(int missing);
