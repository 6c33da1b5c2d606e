#pragma once

#include <map>
#include <utility>

#include "engine/registration.h"
#include "framework/session.h"
#include "hospital/experience.h"

// Who mostly works in each room of the hospital on show: by that, and not by whoever stands there just now,
// the game tells what something brings.
class UsualStaff : public SessionModule<UsualStaff> {
 public:
    // Before the hospital opens.
    void begin();
    const hospital::Regulars& regulars() const { return regulars_; }
    // The player has put somebody there.
    void moved(hospital::Id member, hospital::Id room);
    // So much more experience somebody new would bring in each room, before one is kept for them.
    using Worth = std::map<hospital::Id, double>;
    void joins(hospital::Id member, Worth worth) { new_[member] = std::move(worth); }
    // Null once they have begun.
    const Worth* worthOfNew(hospital::Id member) const;

 private:
    hospital::Regulars regulars_;
    std::map<hospital::Id, Worth> new_;
    engine::Registration opened_, happened_;
};
