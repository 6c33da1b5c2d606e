#include "data/hospital_name.h"

#include <algorithm>
#include <cstddef>

#include "data/lang.h"

namespace {

// In UTF-8, the first byte of a character tells how long it is; Chinese, Japanese and Korean take three.
bool beginsCharacter(char byte) {
    return (byte & 0xc0) != 0x80;
}
bool beginsSign(char byte) {
    return (byte & 0xe0) == 0xe0;
}

}  // namespace

bool isWide(std::string_view name) {
    return std::ranges::any_of(name, beginsSign);
}

NameLength hospitalNameLength(std::string_view name) {
    // The sign over the door has room for 18 letters or for 13 signs, or for some of both.
    constexpr auto least = 4, most_letters = 18, most_signs = 13;
    const auto characters = std::ranges::count_if(name, beginsCharacter),
               signs = std::ranges::count_if(name, beginsSign);
    const auto room = (characters - signs) * most_signs + signs * most_letters;
    return characters < least                 ? NameLength::too_short
           : room > most_letters * most_signs ? NameLength::too_long
                                              : NameLength::fits;
}

std::string nameOfHospital(const std::string& name) {
    constexpr int nameless = 600200;
    return name.empty() || name == " " ? std::string(getlang(nameless)) : name;
}
