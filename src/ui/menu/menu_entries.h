#pragma once

#include <span>
#include <vector>

#include "ui/windows/busy.h"

// One way in the side menu. Its picture is menu/menu_list_<number>.
struct MenuEntry {
    int number = 0;
    // The hospital level that opens it.
    int level = 1;
    void (*open)() = nullptr;
    // What has to be over before.
    std::vector<Busy> waits_for = {};
    // The bubble on the map that goes once the player has found the way.
    int bubble = 0;

    // Its name, by the text's id.
    int text() const;
};

// Those of a tab, 1 or 2, in their order.
std::span<const MenuEntry> menuEntries(int tab);
void follow(const MenuEntry& entry);
