// What the service answers that checks who a player is.
#pragma once

// The check ran, or refused one of the two.
inline constexpr int check_ran = 0, number_refused = 2001, name_refused = 2005;
// And then how they go together.
inline constexpr int identity_verified = 0, another_name = 2;
