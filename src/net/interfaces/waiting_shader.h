#pragma once

namespace interfaces {

// Over everything: the player waits.
class WaitingShader {
 public:
    // The game loads anew: this ends only with the game session.
    virtual void PlayReload() = 0;

 protected:
    ~WaitingShader() = default;
};

}  // namespace interfaces
