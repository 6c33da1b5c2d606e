/*
 * Loads the game's texts from one file for each language, finds them by id and fills in their
 * placeholders. loadTexts() runs a Loader, which reads the files into the shared languages array,
 * checks their rows and compares them with the English ones; getlang() then searches that array.
 * Loading again replaces the content that the texts point into, so views handed out earlier must
 * not be used afterwards. The checks and fillText() both cut texts with takePiece(), and so agree
 * on what a percent sign means.
 */
#include "data/lang.h"

#include <algorithm>
#include <charconv>
#include <iterator>

#include "data/utils.h"
#include "engine/files.h"
#include "framework/log.h"

namespace {

// line counts from 1 and serves the findings only.
struct Text {
    int id;
    std::size_t line;
    std::string_view text;
};

// One language file: its texts point into its content, or into that of the file behind it.
struct Language {
    std::string file;
    // The texts are views into it, so it must not change while they are in use.
    std::string content;
    // Sorted by id without duplicates, as find() needs; readRow() and fillUp() keep it so.
    std::vector<Text> texts;
    std::string behind = {};

    // Binary search: lower_bound stops at the first id that is not below the wanted one, so the
    // comparison has to tell a hit from a gap.
    const Text* find(int id) const {
        const auto text = std::ranges::lower_bound(texts, id, {}, &Text::id);
        return text != texts.end() && text->id == id ? &*text : nullptr;
    }
};

// A code's place here is also its language's place in languages, and the code names the file: "en"
// reads en.tsv.
constexpr std::string_view codes[] = {"en", "fr", "gr", "sp", "it",  "ne", "ru",
                                      "cn", "tr", "jp", "kr", "ind", "tk"};
// Must stay the place of "en" in codes: these texts are the model for the checks and the fallback
// of getlang().
constexpr std::size_t english = 0;

// Texts live as long as the process, and so does the choice of the language.
Language languages[std::size(codes)];
std::size_t selected = english;

// A text up to its next percent sign, and what the sign means there: 'd' or 's' for a placeholder, '%' for a
// percent sign written twice, ' ' for one that stands alone, 0 where the text ends without any.
struct Piece {
    std::string_view before;
    char sign;
};

Piece takePiece(std::string_view& text) {
    const std::size_t percent = text.find('%');
    const std::string_view before = text.substr(0, percent);
    // The comma empties text before the piece is returned; the sign 0 then ends the callers'
    // loops.
    if (percent == text.npos) return text = {}, Piece{before, 0};
    char sign = percent + 1 < text.size() ? text[percent + 1] : ' ';
    if (sign != 'd' && sign != 's' && sign != '%') sign = ' ';
    // From "5% off" this leaves " off", as the space belongs to the text; from "%d of" it drops
    // the d as well.
    text.remove_prefix(percent + (sign == ' ' ? 1 : 2));
    return {before, sign};
}

// The placeholders of a text in their order, as "ds" for "%d of %s".
std::string placeholdersOf(std::string_view text) {
    std::string signs;
    while (const char sign = takePiece(text).sign) {
        if (sign == 'd' || sign == 's') signs += sign;
    }
    return signs;
}

// A text that is filled in writes a percent sign twice, one that is shown as it stands writes it once.
bool hasWrongPercent(std::string_view text) {
    // "100%" is right on its own, but beside a %d it has to be "100%%".
    const char wrong = placeholdersOf(text).empty() ? '%' : ' ';
    while (const char sign = takePiece(text).sign) {
        if (sign == wrong) return true;
    }
    return false;
}

std::string findingIn(const Language& language, std::size_t line, const std::string& expected) {
    return language.file + ':' + std::to_string(line) + ": expected " + expected;
}

class Loader {
 public:
    Loader(const std::filesystem::path& folder, const std::vector<std::filesystem::path>& in_front)
        : folder_(folder), in_front_(in_front) {}

    std::vector<std::string> load() {
        for (std::size_t index = 0; index < std::size(codes); ++index) {
            const std::string name = std::string(codes[index]) + ".tsv";
            languages[index] = {dataFile(name, folder_, in_front_).string(), {}, {}};
            read(languages[index]);
            // True when dataFile() chose a file in front; the one in folder_ then only fills the
            // gaps.
            if (languages[index].file != folder_ / name) fillUp(languages[index], folder_ / name);
        }
        if (languages[english].texts.empty()) report(languages[english], 1, "the English texts, found none");
        for (const Language& language : languages) {
            // A language without texts falls back to English, so a missing file is no finding for
            // it.
            if (!language.texts.empty() && &language != &languages[english]) compare(language);
        }
        // A member is not moved on return by itself; without std::move the list would be copied.
        return std::move(findings_);
    }

 private:
    void report(const Language& language, std::size_t line, const std::string& expected) {
        findings_.push_back(findingIn(language, line, expected));
    }

    void read(Language& language) {
        // A file that cannot be read counts as empty, and the loop does not run.
        language.content = engine::readFile(language.file).value_or("");
        std::string_view rest = language.content;
        for (std::size_t line = 1; !rest.empty(); ++line) {
            const std::string_view row = rest.substr(0, rest.find('\n'));
            // The + 1 takes the line break along; the minimum is for a last line that ends without
            // one.
            rest.remove_prefix(std::min(row.size() + 1, rest.size()));
            if (line > 1) {
                readRow(language, line, row);
            } else if (row != "id\ttext") {
                report(language, line, "the columns id and text");
            }
        }
    }

    // The file in front may be older than the game: it lacks the texts that have come since.
    void fillUp(Language& language, const std::filesystem::path& file) {
        Language own{file.string(), {}, {}};
        read(own);
        // The texts in front win. With the shared ids gone, the merge gives a sorted list without
        // duplicates: 1, 3 in front and 1, 2 behind become 1, 2, 3.
        std::erase_if(own.texts, [&](const Text& text) { return language.find(text.id); });
        std::vector<Text> all;
        std::ranges::merge(language.texts, own.texts, std::back_inserter(all), {}, &Text::id, &Text::id);
        language.texts = std::move(all);
        language.behind = std::move(own.content);
    }

    void readRow(Language& language, std::size_t line, std::string_view row) {
        Text text{0, line, {}};
        // Without a tab this is the length of the row, which keeps id_end inside it; the count of
        // tabs then refuses the row.
        const std::size_t tab = std::min(row.find('\t'), row.size());
        const char* const id_end = row.data() + tab;
        const auto [end, error] = std::from_chars(row.data(), id_end, text.id);
        // The number must reach right up to the tab, so "12a" is refused. An empty line fails too,
        // as it has no digits.
        if (error != std::errc() || end != id_end || std::ranges::count(row, '\t') != 1) {
            return report(language, line, "an id, a tab and a text");
        }
        const std::string name = "text " + std::to_string(text.id);
        // Ids must rise strictly: after a 7, another 7 or a 5 is reported and left out.
        if (!language.texts.empty() && text.id <= language.texts.back().id) {
            return report(language, line, name + " once and sorted by id");
        }
        text.text = withLineBreaks(language, row.substr(tab + 1));
        // From here on a finding no longer keeps the text out: it is reported and still added.
        if (text.text.empty()) report(language, line, name + " to have words");
        if (hasWrongPercent(text.text)) {
            report(language, line, "%% for a percent sign in " + name + " if it has a %d or %s, else %");
        }
        language.texts.push_back(text);
    }

    // Turns each \n into a line break, in place: the text only grows shorter.
    static std::string_view withLineBreaks(Language& language, std::string_view text) {
        // text gives read-only access; its offset within content leads to the same characters in
        // writable form.
        char* const start = language.content.data() + (text.data() - language.content.data());
        char* end = start;
        for (std::size_t from = 0; from < text.size(); ++from) {
            const bool line_break = text.substr(from, 2) == "\\n";
            *end++ = line_break ? '\n' : text[from];
            // Skips the n too. Two characters become one, so end never overtakes from and no
            // unread character is overwritten.
            from += line_break;
        }
        return {start, end};
    }

    // The order counts as well: "%s %d" fails against "%d %s", because fillText() hands out its
    // values in order. Ids that English lacks are passed over here and left to missingTexts().
    void compare(const Language& language) {
        const Language& model = languages[english];
        for (const Text& text : language.texts) {
            const Text* original = model.find(text.id);
            if (original && placeholdersOf(text.text) != placeholdersOf(original->text)) {
                report(language, text.line,
                       "text " + std::to_string(text.id) + " to have the placeholders of " + model.file +
                           ':' + std::to_string(original->line));
            }
        }
    }

    std::filesystem::path folder_;
    std::vector<std::filesystem::path> in_front_;
    std::vector<std::string> findings_;
};

}  // namespace

std::vector<std::string> loadTexts(const std::filesystem::path& folder,
                                   const std::vector<std::filesystem::path>& in_front) {
    return Loader(folder, in_front).load();
}

std::vector<std::string> missingTexts() {
    std::vector<std::string> findings;
    // Looks one way only, from language to other, so the loop below calls it twice.
    const auto compare = [&](const Language& language, const Language& other) {
        for (const Text& text : language.texts) {
            if (other.find(text.id)) continue;
            findings.push_back(
                findingIn(language, text.line,
                          "text " + std::to_string(text.id) + " to stand in " + other.file + " too"));
        }
    };
    for (const Language& language : languages) {
        // Without this, a language that has no texts would be reported once for each English one.
        if (language.texts.empty() || &language == &languages[english]) continue;
        compare(language, languages[english]);
        compare(languages[english], language);
    }
    return findings;
}

std::filesystem::path dataFile(const std::string& name, const std::filesystem::path& folder,
                               const std::vector<std::filesystem::path>& in_front) {
    for (const auto& other : in_front) {
        // With an error code, a missing folder makes the check false instead of throwing.
        std::error_code error;
        if (std::filesystem::is_regular_file(other / name, error)) return other / name;
    }
    // Returned whether or not the file exists, so the caller has to deal with a missing one.
    return folder / name;
}

std::span<const std::string_view> languageCodes() {
    return codes;
}

// The code must match exactly; after an unknown one the selection stays as it was.
void selectLanguage(std::string_view code) {
    const auto found = std::ranges::find(codes, code);
    if (found == std::end(codes)) {
        logError("Expected a language of the game, found \"" + std::string(code) + '"');
    } else {
        selected = static_cast<std::size_t>(found - codes);
    }
}

std::string_view selectedLanguage() {
    return codes[selected];
}

bool readsChinese() {
    return selectedLanguage() == "cn" || selectedLanguage() == "tr";
}

std::string_view getlang(int id, std::string_view language) {
    const auto given = std::ranges::find(codes, language);
    // A code that is not in codes means the selected language.
    const Text* text = languages[given == std::end(codes) ? selected : given - codes].find(id);
    if (!text) text = languages[english].find(id);
    return text ? text->text : std::string_view();
}

// Asks the English texts only, so a text that only another language has counts as missing,
// although getlang() may find it there.
bool hasText(int id) {
    return languages[english].find(id);
}

void TextValue::appendTo(std::string& text) const {
    if (is_number_) {
        text += formatNumber(number_);
    } else {
        text += word_;
    }
}

// Builds the result from left to right. Inserted words are not searched for placeholders, and
// values left over at the end are ignored.
std::string fillText(std::string_view text, std::initializer_list<TextValue> values) {
    std::string filled;
    auto value = values.begin();
    const auto complain = [&](char sign, const char* found) {
        logError("Expected a value for the %" + std::string(1, sign) + " of \"" + std::string(text) +
                 "\", found " + found);
    };
    for (std::string_view rest = text; !rest.empty();) {
        const auto [before, sign] = takePiece(rest);
        filled += before;
        if (sign == '%' || sign == ' ') {
            filled += '%';
        } else if (sign && value == values.end()) {
            complain(sign, "none");
            filled += {'%', sign};
        } else if (sign) {
            // Words for a %d are logged, but filled in all the same.
            if (sign == 'd' && !value->isNumber()) complain(sign, "words");
            // Only here does value move on, so percent signs use up none: "%s%% of %s" takes two
            // values.
            value++->appendTo(filled);
        }
    }
    return filled;
}
