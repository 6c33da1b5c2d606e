#pragma once

#include <map>
#include <utility>

#include "engine/registration.h"
#include "framework/session.h"
#include "hospital/experience.h"

// Who mostly works in each room of the hospital on show, and how many it cures: by that, and not by whoever
// stands there just now, the game tells what something brings.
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
    // As long as not much has been seen of it, as many as others cure.
    double curesAnHour() const;

 private:
    hospital::Regulars regulars_;
    std::map<hospital::Id, Worth> new_;
    hospital::Step since_ = 0;
    int cured_ = 0;
    engine::Registration opened_, happened_;
};
