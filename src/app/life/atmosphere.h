#pragma once

#include "engine/registration.h"
#include "framework/session.h"

// A full waiting room murmurs a little, and where nobody waits one hears the birds outside.
class Atmosphere : public SessionModule<Atmosphere> {
 public:
    void begin();

 private:
    engine::Registration listening_;
};
