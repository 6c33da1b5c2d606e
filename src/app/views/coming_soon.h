#pragma once

#include <string_view>

// The player asked for something that is still to be built: says so, and names it in the log.
void comingSoon(std::string_view operation);
