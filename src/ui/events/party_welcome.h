#pragma once

#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// The hospital's birthday has begun: once for each party, when nothing else lies over the hospital.
class PartyWelcome : public SessionModule<PartyWelcome> {
 public:
    void init();
    void show();

 private:
    void wait();

    engine::Handle<> popup_;
    engine::Registration seasons_, waiting_;
};
