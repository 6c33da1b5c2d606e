/*
 * Counts, cuts and steps through UTF-8 text, by single characters or by groups that are drawn as
 * one. takeCharacter decodes from the front and areOne decides whether two neighbours belong
 * together; wholeAfter joins the two, and firstCharacters and wholeBefore walk along its results.
 */
#include "engine/utf8.h"

#include <utf8proc.h>

#include <algorithm>

namespace engine {

namespace {

bool startsCharacter(char byte) {
    // Bytes after the first of a character look like 10xxxxxx. In the two bytes c3 a9 only c3
    // counts, so they make one character.
    return (byte & 0xc0) != 0x80;
}

}  // namespace

std::size_t characters(std::string_view text) {
    return static_cast<std::size_t>(std::ranges::count_if(text, startsCharacter));
}

std::string firstCharacters(std::string_view text, std::size_t count) {
    std::size_t end = 0;
    while (end < text.size()) {
        // A group goes in whole or not at all: with a count of 2, "a" leaves 1, and an "e" with a
        // separate accent needs 2, so only "a" is returned.
        const std::size_t next = wholeAfter(text, end), more = characters(text.substr(end, next - end));
        if (more > count) break;
        count -= more;
        end = next;
    }
    return std::string(text.substr(0, end));
}

std::size_t characterBefore(std::string_view text, std::size_t place) {
    // Goes back at least one byte, then on over the later bytes of a character; at place 0 it
    // stays there.
    while (place > 0 && !startsCharacter(text[--place])) {
    }
    return place;
}

std::size_t wholeBefore(std::string_view text, std::size_t place) {
    // Only from the start is it sure which belong together, as with flags.
    std::size_t begin = 0, end = wholeAfter(text, 0);
    // A place within a group gives the start of that group.
    while (end < place && end < text.size()) {
        begin = end;
        end = wholeAfter(text, begin);
    }
    return begin;
}

std::size_t wholeAfter(std::string_view text, std::size_t place) {
    constexpr char32_t unknown = U'\ufffd';
    std::string_view rest = text.substr(place);
    if (rest.empty()) return place;
    // A byte that can't be decoded stands as U+FFFD here but still takes up just its one byte.
    char32_t before = takeCharacter(rest).value_or(unknown);
    for (std::int32_t state = 0; !rest.empty();) {
        std::string_view behind = rest;
        const char32_t after = takeCharacter(behind).value_or(unknown);
        // Leaves before `rest` moves on, so the next group begins with `after`.
        if (!areOne(before, after, state)) break;
        before = after;
        rest = behind;
    }
    return text.size() - rest.size();
}

// The same state has to go through all pairs of a group in order; flags, for one, are paired by
// it.
bool areOne(char32_t before, char32_t after, std::int32_t& state) {
    return !utf8proc_grapheme_break_stateful(static_cast<utf8proc_int32_t>(before),
                                             static_cast<utf8proc_int32_t>(after), &state);
}

std::optional<char32_t> takeCharacter(std::string_view& text) {
    utf8proc_int32_t character = 0;
    const auto length = utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data()),
                                         static_cast<utf8proc_ssize_t>(text.size()), &character);
    // A bad byte is removed too, so that loops over a text come to an end. The text must not be
    // empty, as one byte goes in any case.
    text.remove_prefix(length > 0 ? static_cast<std::size_t>(length) : 1);
    return length > 0 ? std::optional(static_cast<char32_t>(character)) : std::nullopt;
}

std::string encodeUtf8(std::u32string_view characters) {
    std::string text;
    for (const char32_t character : characters) {
        utf8proc_uint8_t bytes[4];
        // The length is 0 for a number above 10ffff, which then adds nothing.
        const auto length = utf8proc_encode_char(static_cast<utf8proc_int32_t>(character), bytes);
        text.append(reinterpret_cast<const char*>(bytes), static_cast<std::size_t>(length));
    }
    return text;
}

}  // namespace engine
