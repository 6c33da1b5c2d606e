#pragma once

#include "engine/registration.h"
#include "framework/session.h"
#include "hospital/experience.h"

// Who mostly works in each room of the hospital on show: by them, and not by whoever stands there just now,
// the game tells what something brings.
class UsualStaff : public SessionModule<UsualStaff> {
 public:
    // Before the hospital opens.
    void begin();
    const hospital::Regulars& regulars() const { return regulars_; }
    // The player has put somebody there.
    void moved(hospital::Id member, hospital::Id room) { regulars_.moved(member, room); }

 private:
    hospital::Regulars regulars_;
    engine::Registration opened_, happened_;
};
