#pragma once

#include <span>
#include <vector>

#include "app/contests/busy.h"
#include "data/new_functions.h"

// One way in the side menu. Its picture is menu/menu_list_<number>.
struct MenuEntry {
    int number = 0;
    // The hospital level that opens it; 0 for that of what it leads to.
    int level = 1;
    void (*open)() = nullptr;
    // What a bubble introduces until the player has found the way.
    NewFunction leads_to = NewFunction::none;
    // What has to be over before.
    std::vector<Busy> waits_for = {};

    // Its name, where that isn't the one by its number.
    int name = 0;

    int opensAt() const { return level ? level : levelOf(leads_to); }
    int text() const { return name ? name : 609000 + number; }
};

// Those of a tab, 1 or 2, in their order.
std::span<const MenuEntry> menuEntries(int tab);
void follow(const MenuEntry& entry);
