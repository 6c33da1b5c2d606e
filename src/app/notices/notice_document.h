#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

// An announcement, as a web server has it.
struct NoticeDocument {
    // By language: Chinese and English at least.
    struct Words : std::map<std::string, std::string> {
        // In the player's language, as far as it is there.
        const std::string& shown() const;
    };

    bool is_on = true;
    // A device shows each version once by itself, and none that has no name.
    std::string version;
    Words title, content;

    // Nothing for a document that is broken, has nothing to say, or holds what can't be shown.
    static std::optional<NoticeDocument> read(std::string_view json);
};
