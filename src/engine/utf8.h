#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// The characters of a text in UTF-8, each of which takes one to four bytes.

// How many there are, whatever their width.
std::size_t characters(std::string_view text);
// As many of the first ones.
std::string firstCharacters(std::string_view text, std::size_t count);

// Where the character begins that ends at this place, and where the one ends that begins there.
std::size_t characterBefore(std::string_view text, std::size_t place);
std::size_t characterAfter(std::string_view text, std::size_t place);

// Takes the first one away; nothing for a byte that belongs to none, which goes as well.
std::optional<char32_t> takeCharacter(std::string_view& text);
std::string encodeUtf8(std::u32string_view characters);

}  // namespace engine
