#pragma once

#include <string>

namespace interfaces {

// The box for messages of the shop that the game came from.
class Msg {
 public:
    virtual bool isShow() = 0;
    // Its button may end the game.
    virtual void show(const std::string& text, bool ends_game) = 0;

 protected:
    ~Msg() = default;
};

}  // namespace interfaces
