// Every text that the player reads, by its six-digit id. A language has one file, res/data/lang/<code>.tsv,
// with the columns id and text; in a text, \n is a line break, %d a number, %s a word and %% a percent sign.
//
//     label.setText(getlang(600507));
//     message.setText(fillText(600266, level));
#pragma once

#include <concepts>
#include <filesystem>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Loads the language files of a folder, in place of those loaded before, and returns what is wrong with them,
// a line for each finding. A language without a file shows the English texts. `in_front` is as for the
// tables.
std::vector<std::string> loadTexts(const std::filesystem::path& folder,
                                   const std::vector<std::filesystem::path>& in_front = {});

// Which texts one language has and another lacks. Players read the English ones there, so it is no fault that
// keeps the files from being used: only the tests complain.
std::vector<std::string> missingTexts();

// Where a file lies: in the first of the folders in front that has it, else in the last one.
std::filesystem::path dataFile(const std::string& name, const std::filesystem::path& folder,
                               const std::vector<std::filesystem::path>& in_front);

// Of all languages that the game knows.
std::span<const std::string_view> languageCodes();

// The language of the texts from now on, by its code ("en", "cn", "tr"). Screens that are open set theirs
// again.
void selectLanguage(std::string_view code);
std::string_view selectedLanguage();
// For what is written by hand in Chinese and in English only.
bool readsChinese();

// The text in the language given, else in the selected one; in English where that lacks it, and empty where
// nobody has it. It stays valid until the texts are loaded again.
std::string_view getlang(int id, std::string_view language = {});
bool hasText(int id);

// What takes the place of a %d (a number) or of a %s (a word, or a number too).
class TextValue {
 public:
    TextValue(std::integral auto number) : number_(number), is_number_(true) {}
    TextValue(std::string_view word) : word_(word) {}
    TextValue(const std::string& word) : word_(word) {}
    TextValue(const char* word) : word_(word) {}

    bool isNumber() const { return is_number_; }
    void appendTo(std::string& text) const;

 private:
    std::string_view word_;
    long long number_ = 0;
    bool is_number_ = false;
};

// A text with its placeholders filled in, in their order. The only place where a text is formatted: a
// placeholder without its value is logged and stays visible, and nothing else in a text has a meaning.
std::string fillText(std::string_view text, std::initializer_list<TextValue> values);

template <class... Values>
std::string fillText(int id, const Values&... values) {
    return fillText(getlang(id), {TextValue(values)...});
}
