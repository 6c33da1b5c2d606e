#pragma once

#include <memory>

#include "options.h"

// The game as a player starts it: the device, the application on it and, unless another server is named, one
// of its own beside it. It needs a running engine.
class Game {
 public:
    explicit Game(const Options& options);
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

    // Once a frame.
    void update();
    // The hospital could not be opened: the player reads why.
    bool failed() const;
    // Its server is at work on something that takes as long as it takes.
    bool busy() const;

 private:
    struct Parts;
    std::unique_ptr<Parts> parts_;
};
