#pragma once

#include <optional>
#include <string>
#include <string_view>

class Shell;

// What the web server has to say while an update arrives.
struct UpdateNotice {
    std::string title, text;

    // Nothing for a document that is broken, or switched off.
    static std::optional<UpdateNotice> read(std::string_view json, const std::string& language);
};

// The language of such a notice is that of the device: whatever the player has chosen in the game may be
// about to change.
std::string noticeLanguage(Shell& shell);
