#pragma once

namespace interfaces {

// The scene of a game session.
class GameScene {
 public:
    // The connection to the game server stands.
    virtual void networkConnected() = 0;

 protected:
    ~GameScene() = default;
};

}  // namespace interfaces
