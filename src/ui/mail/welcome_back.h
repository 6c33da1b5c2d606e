#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"
#include "framework/value.h"

// Welcomes a player who comes back after days away, with a present.
class WelcomeBack : public SessionModule<WelcomeBack> {
 public:
    // At the end of the loading: asks whether there is one.
    void begin();
    // There is no way out but to take it. Kind 1 are gems, kind 2 is a piece of equipment.
    void onOpen(int item, int count, int kind);

 private:
    void onWelcome(const Value& offer);
    void onClaim(const Value& granted);
    void take();

    engine::Handle<engine::Panel> card_;
    engine::Registration listening_;
};
