/*
 * Reads an announcement from JSON and picks its wording for the player. read has wordsIn gather
 * the texts by language and then checks each of them against the limits. shown counts on "cn" and
 * "en" both being there, which wordsIn sees to.
 */
#include "app/notices/notice_document.h"

#include <algorithm>

#include "app/language.h"
#include "data/lang.h"
#include "framework/json.h"
#include "framework/text.h"

namespace {

// Beyond that nobody reads, and a single text would take all memory.
constexpr std::size_t longest_title = 200, longest_content = 8000, most_lines = 100;

bool isBlank(std::string_view line) {
    return line.find_first_not_of(' ') == line.npos;
}

bool isReadable(std::string_view text) {
    // The size is in bytes, so a Chinese text reaches the limit with fewer characters than an
    // English one.
    if (text.size() > longest_content) return false;
    // Each round takes one line off the front. A text of 100 lines ends in the last round and
    // passes; with a 101st the loop runs out. A line break at the very end counts as the start of
    // another line.
    for (std::size_t lines = 1; lines <= most_lines; ++lines) {
        const std::size_t end = text.find('\n');
        const std::string_view line = text.substr(0, end);
        if (!isBlank(line) && !isPresentable(line)) return false;
        if (end == text.npos) return true;
        text.remove_prefix(end + 1);
    }
    return false;
}

bool isTitle(std::string_view text) {
    return text.size() <= longest_title && isPresentable(text);
}

// A text that is there in one language only stands for all.
NoticeDocument::Words wordsIn(const Value& texts) {
    NoticeDocument::Words words{{{"cn", texts["cn"].text()}, {"en", texts["en"].text()}}};
    for (const auto& [code, name] : languages) {
        const std::string text = texts[code].text();
        if (!text.empty()) words[std::string(code)] = text;
    }
    // If both are missing, both stay empty, but the entries exist.
    if (words["cn"].empty()) words["cn"] = words["en"];
    if (words["en"].empty()) words["en"] = words["cn"];
    return words;
}

bool all(const NoticeDocument::Words& words, bool (*isFine)(std::string_view)) {
    // One unfit language is enough to turn down the text for all.
    return std::ranges::all_of(words, [&](const auto& entry) { return isFine(entry.second); });
}

}  // namespace

const std::string& NoticeDocument::Words::shown() const {
    const auto own = find(getSystemLanguage());
    return own != end() ? own->second : at(readsChinese() ? "cn" : "en");
}

std::optional<NoticeDocument> NoticeDocument::read(std::string_view json) {
    const Value document = parseJson(json);
    if (!document.isTable()) return std::nullopt;
    NoticeDocument notice{.is_on = document["state"].text() != "0",
                          .version = document["version"].text(),
                          .title = wordsIn(document["title"]),
                          .content = wordsIn(document["content"])};
    const bool is_whole = all(notice.title, isTitle) && all(notice.content, isReadable);
    // A notice that is switched off passes even with unfit texts, so that it can take the place of
    // the one that was on.
    if (notice.is_on && !is_whole) return std::nullopt;
    return notice;
}
