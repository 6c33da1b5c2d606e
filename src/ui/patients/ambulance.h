#pragma once

#include "engine/registration.h"
#include "engine/sprite.h"
#include "framework/session.h"

// From hospital level 6 on it stands at the gate; a tap leads to the emergencies.
class Ambulance : public SessionModule<Ambulance> {
 public:
    void begin();

 private:
    void park();
    // The first time, with its siren, and the player looks on.
    void driveIn();

    engine::Handle<engine::Sprite> car_;
    engine::Registration listening_, changed_;
};
