#pragma once

#include <string>

#include "engine/registration.h"

// Finds out, once at the start, whether the identity of whoever plays on this device was checked before: then
// app().pi has the proof, and nobody is asked again.
class IdentityCheck {
 public:
    // Without the address of a web service, only this device is asked.
    void start(const std::string& web);

 private:
    engine::Registration request_;
};
