#pragma once

#include "engine/widgets/panel.h"
#include "framework/session.h"

// Asks the player to rate the game, until they have had enough of it.
class RateViwe : public SessionModule<RateViwe> {
 public:
    void show();

 private:
    void rate(bool never_again);
    void Clean();

    engine::Handle<engine::Panel> popup_;
};
