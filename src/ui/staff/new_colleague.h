#pragma once

#include "app/staff/staff_roster.h"
#include "engine/registration.h"
#include "framework/session.h"

// Whoever can more than the lists have is worth a moment: a card shows them, and what they can do. Then they
// are in the player's hand, over a hospital that nothing covers.
class NewColleague final : public SessionModule<NewColleague> {
 public:
    NewColleague();

 private:
    void show(const RosterMember& member);

    engine::Registration hired_;
};
