#pragma once

#include "engine/widgets/panel.h"
#include "framework/session.h"

// Asks the player to rate the game, until they have had enough of it.
class RateView : public SessionModule<RateView> {
 public:
    void show();

 private:
    void rate(bool never_again);
    void clean();

    engine::Handle<engine::Panel> popup_;
};
