#pragma once

#include <string>

// Who logged in last on this device, for the next start to do it again. An account's id is all that it takes
// to play its hospital, so it is kept among the secrets.
struct StoredLogin {
    std::string account;
    // How: guest or wx.
    std::string kind;
    // With this, WeChat doesn't ask the player again.
    std::string refresh_token;

    static StoredLogin load();
    // An empty one forgets the last.
    void save() const;
};
