#include "data/hospital_name.h"

#include "data/lang.h"
#include "framework/text.h"

bool isWide(std::string_view name) {
    return utf8width(name) > static_cast<int>(characters(name));
}

NameLength hospitalNameLength(std::string_view name) {
    // The sign over the door has room for 18 letters or for 13 signs, or for some of both.
    constexpr auto least = 4, most_letters = 18, most_signs = 13;
    const int all = static_cast<int>(characters(name)), signs = utf8width(name) - all;
    const auto room = (all - signs) * most_signs + signs * most_letters;
    return all < least                        ? NameLength::too_short
           : room > most_letters * most_signs ? NameLength::too_long
                                              : NameLength::fits;
}

std::string nameOfHospital(const std::string& name) {
    constexpr int nameless = 600200;
    return name.empty() || name == " " ? std::string(getlang(nameless)) : name;
}
