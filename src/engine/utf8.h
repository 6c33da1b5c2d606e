#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// The characters of a text in UTF-8, each of which takes one to four bytes.

// How many there are, whatever their width.
std::size_t characters(std::string_view text);
// At most as many of the first ones, and no piece of what is drawn as one.
std::string firstCharacters(std::string_view text, std::size_t count);

// Where the character begins that ends at this place.
std::size_t characterBefore(std::string_view text, std::size_t place);

// What is drawn as one can be several characters: a letter with its marks, a small picture with its colour.
// Where the one begins that ends at this place, and where the one ends that begins there.
std::size_t wholeBefore(std::string_view text, std::size_t place);
std::size_t wholeAfter(std::string_view text, std::size_t place);
// Whether a character is drawn together with the one before it. The state begins at 0, and remembers what
// came before them.
bool areOne(char32_t before, char32_t after, std::int32_t& state);

// Takes the first one away; nothing for a byte that belongs to none, which goes as well.
std::optional<char32_t> takeCharacter(std::string_view& text);
std::string encodeUtf8(std::u32string_view characters);

}  // namespace engine
