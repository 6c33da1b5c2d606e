#pragma once

// Friends of the social network whom a player can invite, in all.
inline constexpr int most_invited = 100;
