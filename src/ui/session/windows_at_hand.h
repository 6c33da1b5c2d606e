#pragma once

#include <functional>
#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// Whoever opens a window for the first time would wait for its pictures to be read and for its words to be
// drawn. So those behind the buttons are laid out while nobody taps, where nobody sees them: what they are
// made of stays at hand.
class WindowsAtHand : public SessionModule<WindowsAtHand> {
 public:
    void begin();

 private:
    void layOutNext();

    engine::NodePtr unseen_;
    // One after the other, so that no frame takes long.
    std::vector<std::function<void()>> left_;
    engine::Registration working_;
};
