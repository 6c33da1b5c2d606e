#pragma once

#include "engine/node.h"
#include "framework/session.h"

// The robot who waits with the player, in the middle of the screen.
engine::Node& addRobot(engine::Node& parent);

// Covers the screen while a feature waits for the server: show it right after sending a request, clear it
// when the answer comes. There is one, however many asked for it. After 10 seconds it gives up and says so.
class WaitingVeil : public SessionModule<WaitingVeil> {
 public:
    // Where later waits are shown.
    void begin(engine::Node& parent) { parent_ = parent; }

    // While something waits already, nothing changes.
    void playWaiting();
    // The same without an end of its own: while the game reloads, or a layout is saved.
    void playReload();
    void clearWaiting();

    bool showing() const { return static_cast<bool>(veil_); }

 private:
    void show();

    engine::Handle<> parent_, veil_;
};
