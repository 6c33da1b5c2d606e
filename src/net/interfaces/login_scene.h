#pragma once

#include <string>

#include "net/interfaces/server_entry.h"

namespace interfaces {

// Whichever login scene is on the screen.
class LoginScene {
 public:
    virtual void startAnimation() = 0;
    virtual void ToastTips(const std::string& text) = 0;
    virtual void updateInfo(const ServerEntry& server) = 0;
    // This version of the game is too old for the servers.
    virtual void checkVersionFailed() = 0;

 protected:
    ~LoginScene() = default;
};

}  // namespace interfaces
