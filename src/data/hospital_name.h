// The name over a hospital's door: what the game and the server agree on.
#pragma once

#include <string>
#include <string_view>

// The first one is free.
inline constexpr int new_name_price = 150;

enum class NameLength { too_short, fits, too_long };
NameLength hospitalNameLength(std::string_view name);
// Whether some of it is written in signs as wide as Chinese ones: then there is room for fewer.
bool isWide(std::string_view name);
// As everybody reads it: a hospital without a name has a word for it.
std::string nameOfHospital(const std::string& name);
