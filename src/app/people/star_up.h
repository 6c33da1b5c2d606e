#pragma once

#include "hospital/person.h"

class Role;

// Over somebody who has risen to this star: all that it can do better now. It stays for a moment, or until it
// is touched; who rises again meanwhile has both in one.
void playUpgradeStar(Role& role, int from, int star, hospital::Kind kind);
void hideUpgradeStar(Role& role);
