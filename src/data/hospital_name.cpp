#include "data/hospital_name.h"

#include <algorithm>
#include <cstddef>

#include "data/lang.h"

bool isWide(std::string_view name) {
    return std::ranges::all_of(name, [](char byte) { return (byte & 0x80) != 0; });
}

NameLength hospitalNameLength(std::string_view name) {
    const bool wide = isWide(name);
    const std::size_t least = wide ? 12 : 4, most = wide ? 39 : 18;
    return name.size() < least  ? NameLength::too_short
           : name.size() > most ? NameLength::too_long
                                : NameLength::fits;
}

std::string nameOfHospital(const std::string& name) {
    constexpr int nameless = 600200;
    return name.empty() || name == " " ? std::string(getlang(nameless)) : name;
}
