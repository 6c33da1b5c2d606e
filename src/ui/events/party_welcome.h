#pragma once

#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// The hospital's birthday has begun: it greets the player once for each party.
class PartyWelcome : public SessionModule<PartyWelcome> {
 public:
    void init();
    void show();

 private:
    void wait();

    engine::Handle<> popup_;
    engine::Registration seasons_, waiting_;
};
