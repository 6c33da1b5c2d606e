#include "app/visitors/invited.h"

#include "app/app.h"
#include "app/map/expansion_mgr.h"
#include "app/visitors/inspector.h"
#include "app/visitors/pet.h"
#include "app/visitors/thief.h"

using enum ExpansionMgr::Expansion;

Invited::Invited() {
    auto& expansions = ExpansionMgr::getInstance();
    listening_.push_back(expansions.told.listen([&expansions] {
        if (!app().isMyCity) return;
        if (expansions.owns(inspector)) Inspector::getInstance().show();
        if (expansions.owns(thief)) Thief::getInstance().show();
        if (expansions.owns(pet)) Pet::getInstance().addRole();
    }));
    listening_.push_back(expansions.bought.listen([](int expansion) {
        if (!app().isMyCity) return;
        if (expansion == inspector) Inspector::getInstance().addRole();
        if (expansion == thief) Thief::getInstance().addRole();
        if (expansion == pet) Pet::getInstance().introduce();
    }));
}
