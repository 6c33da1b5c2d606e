#include "engine/utf8.h"

#include <algorithm>

namespace engine {

namespace {

bool startsCharacter(char byte) {
    return (byte & 0xc0) != 0x80;
}

}  // namespace

std::size_t characters(std::string_view text) {
    return static_cast<std::size_t>(std::ranges::count_if(text, startsCharacter));
}

std::string firstCharacters(std::string_view text, std::size_t count) {
    std::size_t end = 0;
    for (; count > 0 && end < text.size(); --count) end = characterAfter(text, end);
    return std::string(text.substr(0, end));
}

std::size_t characterBefore(std::string_view text, std::size_t place) {
    while (place > 0 && !startsCharacter(text[--place])) {
    }
    return place;
}

std::size_t characterAfter(std::string_view text, std::size_t place) {
    if (place < text.size()) ++place;
    while (place < text.size() && !startsCharacter(text[place])) ++place;
    return place;
}

}  // namespace engine
