/*
 * Reads and writes numbers, measures and cuts text by its shown width, decides what may be shown,
 * and makes forms of a text for comparing and searching. The walks over UTF-8 share one habit:
 * engine::takeCharacter shortens the view by one character, so the difference in size to an
 * earlier copy gives the bytes just taken. The range tables and utf8proc's properties sort
 * characters into classes for isPresentable and withoutUnseen. asRead and asSearched both go
 * through folded, and asRead then swaps lookalike letters. The two hexadecimal functions work on
 * bare bytes and know nothing of characters.
 */
#include "framework/text.h"

#include <utf8proc.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <cstddef>
#include <cstdlib>
#include <memory>

namespace {

constexpr std::string_view white_space = " \t\n\r\f\v";

// Small letters give -1 as well, so hexToString takes only the form that stringToHex writes. 'C'
// gives 67 - 65 + 10 = 12.
int hexDigit(char digit) {
    if (digit >= '0' && digit <= '9') return digit - '0';
    if (digit >= 'A' && digit <= 'F') return digit - 'A' + 10;
    return -1;
}

// toNumber asks this after it has taken off one sign. It keeps out a second sign, as in "+-5", and
// the words "inf" and "nan", which std::from_chars would accept.
bool startsLikeANumber(std::string_view text) {
    return !text.empty() && ((text[0] >= '0' && text[0] <= '9') || text[0] == '.');
}

struct Range {
    char32_t first, last;
};
// New lines, commands to a terminal, changes of direction.
constexpr Range commands[] = {{0, 0x1f},        {0x7f, 0x9f},     {0x200e, 0x200f},
                              {0x2028, 0x202e}, {0x2066, 0x2069}, {0xfff0, 0xfffb}};
// These are allowed in a text, but a text of nothing else has nothing to see. Where a range
// overlaps the commands, the commands win, because isPresentable asks for them first.
constexpr Range blanks[] = {{0x20, 0x20},     {0xa0, 0xa0},     {0xad, 0xad},      {0x61c, 0x61c},
                            {0x115f, 0x1160}, {0x2000, 0x200d}, {0x202f, 0x202f},  {0x205f, 0x206f},
                            {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},  {0xfe00, 0xfe0f},
                            {0xfeff, 0xfeff}, {0xffa0, 0xffa0}, {0xe0000, 0xe0fff}};
// Scripts for which the game has no font, and characters that nobody has agreed on: boxes, whoever reads
// them.
constexpr Range unwritten[] = {{0x530, 0x58f},     {0x700, 0x74f},     {0x780, 0x89f},     {0x980, 0xdff},
                               {0xe80, 0x10ff},    {0x1200, 0x1aaf},   {0x1b00, 0x1c7f},   {0x2c00, 0x2c5f},
                               {0x2c80, 0x2ddf},   {0xa000, 0xa63f},   {0xa6a0, 0xa6ff},   {0xa840, 0xa8df},
                               {0xa900, 0xa95f},   {0xa980, 0xab2f},   {0xab70, 0xabff},   {0xe000, 0xf8ff},
                               {0x10000, 0x1013f}, {0x10300, 0x10e5f}, {0x10e80, 0x1d2df}, {0x1d400, 0x1eeff},
                               {0x40000, 0xdffff}, {0xf0000, 0x10ffff}};

// Words and whole sentences in one character, and the longest strokes: a line of them would fill everybody's
// chat.
constexpr Range wide[] = {
    {0x600, 0x605}, {0x2e3a, 0x2e3b}, {0xfc00, 0xfd3d}, {0xfd50, 0xfdf9}, {0xfdfd, 0xfdfd}};
// Accents, vowels and tones on one letter. More of them climb over the lines above it.
constexpr int most_marks = 4;

// Letters that are written joined.
constexpr Range joined[] = {
    {0x600, 0x6ff}, {0x750, 0x77f}, {0x900, 0x97f}, {0xfb50, 0xfdff}, {0xfe70, 0xfefc}};

// utf8proc answers with a default entry for a number that is no character, never with null, so the
// result can be dereferenced.
const utf8proc_property_t& propertyOf(char32_t character) {
    return *utf8proc_get_property(static_cast<utf8proc_int32_t>(character));
}

bool isPicture(char32_t character) {
    return propertyOf(character).boundclass == UTF8PROC_BOUNDCLASS_EXTENDED_PICTOGRAPHIC;
}

bool isSkinTone(char32_t character) {
    return character >= 0x1f3fb && character <= 0x1f3ff;
}

bool isMark(char32_t character) {
    const auto category = utf8proc_category(static_cast<utf8proc_int32_t>(character));
    return category == UTF8PROC_CATEGORY_MN || category == UTF8PROC_CATEGORY_MC ||
           category == UTF8PROC_CATEGORY_ME;
}

template <std::size_t count>
bool isAmong(char32_t character, const Range (&ranges)[count]) {
    // Both ends of a range belong to it.
    return std::ranges::any_of(ranges, [character](const Range& range) {
        return character >= range.first && character <= range.last;
    });
}

// Chinese, Japanese and Korean signs, and small pictures, are as wide as two letters of all others.
int takeWidth(std::string_view& text) {
    // The view is shortened even though only a width is returned; the loops of the callers rely on
    // that to come to an end. Broken bytes count as 1, and so do marks, to which utf8proc gives
    // the width 0.
    const auto character = engine::takeCharacter(text);
    return character && utf8proc_charwidth(static_cast<utf8proc_int32_t>(*character)) == 2 ? 2 : 1;
}

// utf8proc calls this for each character before it decomposes and folds it. Later would not do:
// folding turns the dotted capital into an i with a separate dot, which would no longer equal a
// plain i.
utf8proc_int32_t asItLooks(utf8proc_int32_t character, void*) {
    // Turkish has two of them, and the capital of each is the other's in all other languages.
    if (character == U'\u0130' || character == U'\u0131') return 'i';
    // Braille without a dot.
    return character == U'\u2800' ? ' ' : character;
}

// Letters that look like a Latin one, small or as a capital, and which one that is.
constexpr std::u32string_view strange = U"авекмнорстухѕіјһԁԛԝӏαβεζηικμνορτυχɑɡᴀʙᴄᴅᴇɢʜɪᴊᴋʟᴍɴᴏᴘʀᴛᴜᴠᴡʏᴢ";
// The letter at a place here replaces the one at the same place above, so both lists must change
// together. Cyrillic н stands at place 5 and becomes 'h', because its capital looks like H.
constexpr std::string_view latin = "abekmhopctyxsijhdqwlabezhikmnoptyxagabcdeghijklmnoprtuvwyz";
static_assert(strange.size() == latin.size());

std::string inLatinLetters(std::string_view text) {
    std::string result;
    while (!text.empty()) {
        const std::string_view before = text;
        // A broken byte is looked up as a space, which isn't in the list, so it is copied below
        // like any ordinary character. What isn't found gives npos, which is beyond the size of
        // the list.
        const std::size_t place = strange.find(engine::takeCharacter(text).value_or(U' '));
        if (place < latin.size()) {
            result += latin[place];
        } else {
            result += before.substr(0, before.size() - text.size());
        }
    }
    return result;
}

// Gives small letters, decomposed accents and plain spaces, with no blanks around and no two
// spaces in a row. Since accents are always split off, a whole é and an e with a separate accent
// end as the same bytes. Text that isn't UTF-8 comes back untouched.
std::string folded(std::string_view text, int options) {
    utf8proc_uint8_t* letters = nullptr;
    const auto length =
        utf8proc_map_custom(reinterpret_cast<const utf8proc_uint8_t*>(text.data()),
                            static_cast<utf8proc_ssize_t>(text.size()), &letters,
                            static_cast<utf8proc_option_t>(UTF8PROC_DECOMPOSE | UTF8PROC_COMPAT |
                                                           UTF8PROC_CASEFOLD | UTF8PROC_IGNORE | options),
                            asItLooks, nullptr);
    // utf8proc allocates the result with malloc, so it has to go back through free. Taking it over
    // before the length is looked at covers the early return too.
    const std::unique_ptr<utf8proc_uint8_t, decltype(&std::free)> owner(letters, std::free);
    // It isn't UTF-8.
    if (length < 0) return std::string(text);
    std::string result =
        withoutBlanksAround({reinterpret_cast<const char*>(letters), static_cast<std::size_t>(length)});
    // A space is compared with the last one kept, so longer runs shrink to one as well. Other
    // blanks, such as U+3000, have become plain spaces by now.
    const auto doubled =
        std::ranges::unique(result, [](char before, char after) { return before == ' ' && after == ' '; });
    result.erase(doubled.begin(), doubled.end());
    return result;
}

}  // namespace

std::optional<double> toNumber(std::string_view text) {
    const auto start = text.find_first_not_of(white_space);
    if (start == std::string_view::npos) return std::nullopt;
    text = text.substr(start, text.find_last_not_of(white_space) - start + 1);
    // The sign is taken off by hand, as std::from_chars knows no plus and no "0x" after a minus.
    // "-0x1F" becomes "0x1F", then "1F", which reads as 31 and is returned as -31.
    const bool negative = text[0] == '-';
    if (negative || text[0] == '+') text.remove_prefix(1);
    if (!startsLikeANumber(text)) return std::nullopt;

    auto format = std::chars_format::general;
    // A bare "0x" stays in the general format, which reads the 0, stops at the x and is refused
    // below.
    if (text.size() > 2 && text[0] == '0' && (text[1] == 'x' || text[1] == 'X')) {
        text.remove_prefix(2);
        // The hexadecimal format would also take a point and an exponent; here only whole numbers
        // are meant to pass.
        if (text.find_first_not_of("0123456789abcdefABCDEF") != std::string_view::npos) return std::nullopt;
        format = std::chars_format::hex;
    }
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, format);
    // The whole text has to be used up: "12abc" is refused, and so is "1e999", which no double can
    // hold.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return negative ? -number : number;
}

std::string numberText(double number) {
    std::array<char, 32> text;
    // The longest result has 21 characters, such as -1.2345678901234e+100, so the array is big
    // enough. Cutting at 14 digits hides the rounding of binary fractions: 0.1 + 0.2 is written as
    // 0.3.
    const auto [end, error] =
        std::to_chars(text.data(), text.data() + text.size(), number, std::chars_format::general, 14);
    return {text.data(), end};
}

int utf8width(std::string_view text) {
    int width = 0;
    while (!text.empty()) width += takeWidth(text);
    return width;
}

std::string subUtf8(std::string_view text, int width) {
    std::string_view rest = text;
    // The sum is looked at before a character is taken, so the result can be one wider than asked.
    // For a width of 3 and two signs of width 2, the sum is 2 after the first, so the second comes
    // along too.
    for (int sum = 0; !rest.empty() && sum < width;) sum += takeWidth(rest);
    return std::string(text.substr(0, text.size() - rest.size()));
}

bool isPresentable(std::string_view text) {
    bool visible = false;
    for (int marks = 0; !text.empty();) {
        const auto character = engine::takeCharacter(text);
        if (!character || isAmong(*character, commands) || isAmong(*character, unwritten) ||
            isAmong(*character, wide))
            return false;
        // Any character that isn't a mark starts the count again: four marks on a letter pass, a
        // fifth refuses the whole text.
        marks = isMark(*character) ? marks + 1 : 0;
        if (marks > most_marks) return false;
        // A mark doesn't count as something to see, so marks alone, blanks alone and the empty
        // text are all refused.
        visible |= !marks && !isAmong(*character, blanks);
    }
    return visible;
}

std::string withoutUnseen(std::string_view text) {
    std::string seen;
    // Whether an unseen character may follow depends on the last seen one. At the start there is
    // none, so a leading joiner is dropped.
    for (bool may_change = false; !text.empty();) {
        const std::string_view rest = text;
        // The replacement sign serves only the questions below; what is copied are the original
        // bytes, broken or not.
        const char32_t character = engine::takeCharacter(text).value_or(U'\ufffd');
        // Commands stay: a text with one can't be shown at all.
        const bool shows = !propertyOf(character).ignorable || isAmong(character, commands);
        // A skin tone leaves the answer as it was, so a joiner after a picture and its tone still
        // stays. Unseen characters don't change it either, so several in a row after a picture are
        // kept.
        if (shows && !isSkinTone(character)) may_change = isAmong(character, joined) || isPicture(character);
        if (shows || may_change) seen += rest.substr(0, rest.size() - text.size());
    }
    return seen;
}

std::string withoutBlanksAround(std::string_view text) {
    // Each round tries each blank once at both ends, and the rounds go on until one removes
    // nothing. U+3000 followed by a space needs two rounds, because the space was tried before
    // U+3000 was gone.
    for (std::size_t before = 0; before != text.size();) {
        before = text.size();
        for (const std::string_view blank : {" ", "\u00a0", "\u3000"}) {
            if (text.starts_with(blank)) text.remove_prefix(blank.size());
            if (text.ends_with(blank)) text.remove_suffix(blank.size());
        }
    }
    return std::string(text);
}

std::string asRead(std::string_view text) {
    // Folding comes first, as it turns capitals into the small letters that the list of lookalikes
    // holds: В becomes в and then b.
    return inLatinLetters(folded(text, 0));
}

std::string asSearched(std::string_view text) {
    // Marks are dropped after decomposing, so é becomes e. Lookalikes of other scripts stay what
    // they are, unlike in asRead.
    return folded(text, UTF8PROC_STRIPMARK);
}

std::string stringToHex(std::string_view text) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::string hex;
    hex.reserve(text.size() * 2);
    for (const char character : text) {
        // Where char is signed, bytes above 127 would be negative and index before the digits.
        // 0xE9 is 233: 233 / 16 is 14, 'E', and the remainder is 9.
        const auto byte = static_cast<unsigned char>(character);
        hex += digits[byte / 16];
        hex += digits[byte % 16];
    }
    return hex;
}

std::string hexToString(std::string_view text) {
    if (text.size() % 2 != 0) return std::string(text);
    std::string bytes;
    bytes.reserve(text.size() / 2);
    for (std::size_t place = 0; place < text.size(); place += 2) {
        const int high = hexDigit(text[place]), low = hexDigit(text[place + 1]);
        // One wrong pair anywhere gives up the bytes collected so far and returns the whole text
        // as it came.
        if (high < 0 || low < 0) return std::string(text);
        bytes += static_cast<char>(high * 16 + low);
    }
    return bytes;
}
