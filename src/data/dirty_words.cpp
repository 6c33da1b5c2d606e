#include "data/dirty_words.h"

#include <algorithm>

#include "data/words.h"
#include "framework/text.h"

namespace {

bool isDigit(char character) {
    return character >= '0' && character <= '9';
}
bool isSmallLetter(char character) {
    return character >= 'a' && character <= 'z';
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
bool maskWhole(std::string& text, std::string_view listed, bool (*carriesOn)(char)) {
    const std::string word = inSmallLetters(listed);
    const std::string searched = inSmallLetters(text);
    bool found = false;
    std::size_t place = 0;
    while (!word.empty() && (place = searched.find(word, place)) != std::string::npos) {
        const auto end = place + word.size();
        const bool goes_on = (place > 0 && carriesOn(searched[place - 1])) ||
                             (end < searched.size() && carriesOn(searched[end]));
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
