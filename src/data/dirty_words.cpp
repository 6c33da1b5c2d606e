#include "data/dirty_words.h"

#include <algorithm>

#include "data/words.h"
#include "framework/text.h"

namespace {

bool isDigit(char32_t character) {
    return character >= '0' && character <= '9';
}
// Also with an accent.
bool isSmallLetter(char32_t character) {
    return (character >= 'a' && character <= 'z') || (character >= 0xc0 && character <= 0x24f);
}

char32_t firstOf(std::string_view text) {
    return engine::takeCharacter(text).value_or(0);
}

std::string inSmallLetters(std::string_view text) {
    std::string result(text);
    for (char& character : result) {
        if (character >= 'A' && character <= 'Z') character = static_cast<char>(character - 'A' + 'a');
    }
    return result;
}

void mask(std::string& text, std::size_t place, std::size_t length) {
    std::fill_n(text.begin() + static_cast<std::ptrdiff_t>(place), length, '*');
}

// A "." in the word stands for any one byte.
bool maskAnywhere(std::string& text, std::string_view word) {
    const auto same = [](char in_text, char in_word) { return in_word == '.' || in_word == in_text; };
    bool found = false;
    auto place = text.begin();
    while (!word.empty()) {
        place = std::search(place, text.end(), word.begin(), word.end(), same);
        if (place == text.end()) break;
        place = std::fill_n(place, word.size(), '*');
        found = true;
    }
    return found;
}

// Masks a word where no character beside it carries it on. The text has a space at either end.
bool maskWhole(std::string& text, std::string_view listed, bool (*carriesOn)(char32_t)) {
    const std::string word = inSmallLetters(listed), small = inSmallLetters(text);
    const std::string_view searched = small;
    bool found = false;
    std::size_t place = 0;
    while (!word.empty() && (place = searched.find(word, place)) != std::string::npos) {
        const auto end = place + word.size();
        const auto before = engine::characterBefore(searched, place);
        const bool goes_on = (place > 0 && carriesOn(firstOf(searched.substr(before)))) ||
                             (end < searched.size() && carriesOn(firstOf(searched.substr(end))));
        if (!goes_on) {
            mask(text, place, word.size());
            found = true;
        }
        place = end;
    }
    return found;
}

}  // namespace

FilteredText filterDirtyWords(std::string_view text) {
    // Between the letters of a word, they would hide it.
    FilteredText result{withoutUnseen(text)};
    result.found = result.text != text;
    for (const auto& row : DirtyRow::get_words()) result.found |= maskAnywhere(result.text, row.word);
    // Some words end with a space: they are found at the end of the text too.
    result.text = ' ' + result.text + ' ';
    for (const auto& row : DirtyNumberRow::get_words()) {
        result.found |= maskWhole(result.text, row.word, isDigit);
    }
    for (const auto& row : DirtyWordRow::get_words()) {
        result.found |= maskWhole(result.text, row.word, isSmallLetter);
    }
    result.text = result.text.substr(1, result.text.size() - 2);
    return result;
}
