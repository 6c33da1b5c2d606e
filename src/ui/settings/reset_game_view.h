#pragma once

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// Starting over with a new hospital: the player has to mean it, and types "yes".
class ResetGameView : public SessionModule<ResetGameView> {
 public:
    ResetGameView();
    // Asks beside the window.
    void begin(engine::Node& window);

 private:
    engine::Registration answer_;
};
