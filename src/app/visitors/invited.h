#pragma once

#include <vector>

#include "engine/registration.h"
#include "framework/session.h"

// The inspector, the thief and the pet come to a hospital that has the expansion for them: at once when it is
// bought, and from then on by themselves.
class Invited : public SessionModule<Invited> {
 public:
    Invited();

 private:
    std::vector<engine::Registration> listening_;
};
