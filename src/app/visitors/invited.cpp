/*
 * Connects the visitors to the expansions that the player owns. A purchase brings the visitor at
 * once, while news of the expansions and each new day only renew the invitation. Both act only in
 * the player's own hospital.
 */
#include "app/visitors/invited.h"

#include "app/app.h"
#include "app/hospital_time.h"
#include "app/map/expansion_mgr.h"
#include "app/visitors/inspector.h"
#include "app/visitors/pet.h"
#include "app/visitors/thief.h"

using enum ExpansionMgr::Expansion;

Invited::Invited() {
    auto& expansions = ExpansionMgr::getInstance();
    // May run repeatedly: show keeps a running timer, and addRole of the pet only sets a flag.
    const auto invite = [&expansions] {
        if (!app().isMyCity) return;
        if (expansions.owns(inspector)) Inspector::getInstance().show();
        if (expansions.owns(thief)) Thief::getInstance().show();
        if (expansions.owns(pet)) Pet::getInstance().addRole();
    };
    listening_.push_back(expansions.told.listen(invite));
    // Whoever has been here comes again on another day.
    listening_.push_back(HospitalTime::getInstance().day_began.listen(invite));
    listening_.push_back(expansions.bought.listen([](int expansion) {
        if (!app().isMyCity) return;
        if (expansion == inspector) Inspector::getInstance().addRole();
        if (expansion == thief) Thief::getInstance().addRole();
        if (expansion == pet) Pet::getInstance().introduce();
    }));
}
