// From which hospital level on players hear of what runs for everybody: whoever is below couldn't use it.
#pragma once

// Before that, the hospital's first patients are enough.
inline constexpr int seasons_from_level = 2;
