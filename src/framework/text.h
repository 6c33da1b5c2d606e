#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/utf8.h"

// The number that a text holds, with white space around it or none: "12", "-0.5", "1e3", "0x1F".
std::optional<double> toNumber(std::string_view text);
// A number with at most 14 significant digits: 3, 0.5, 1e+15.
std::string numberText(double number);

// What a field lets the player type, the server counts in the same way.
using engine::characters;
using engine::firstCharacters;
// How wide a text is shown: 2 for each Chinese, Japanese or Korean sign, 1 for every other character.
int utf8width(std::string_view text);
// The start of a text, up to and including the character that brings its width to the given one.
std::string subUtf8(std::string_view text, int width);

// Whether a text of one player can be shown to others: whole characters that the game can write, one line,
// nothing that turns its surroundings around, and something to see.
bool isPresentable(std::string_view text);
// What others see of it: characters that show nothing are gone, but for those that change the small picture
// or the joined letter before them.
std::string withoutUnseen(std::string_view text);
// Nobody sees them on a sign either.
std::string withoutBlanksAround(std::string_view text);
// Two texts that readers take for the same one are the same here: small letters or capitals of any script,
// whole accents or put together, whatever blanks, a Greek or Cyrillic letter for the Latin one that looks
// like it.
std::string asRead(std::string_view text);
// Also without any accents: few type them when they search.
std::string asSearched(std::string_view text);

// "abc" and "616263". What is not upper-case hexadecimal comes back as it was.
std::string stringToHex(std::string_view text);
std::string hexToString(std::string_view text);
