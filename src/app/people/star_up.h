#pragma once

#include "hospital/person.h"

class Role;

// Over somebody who has reached this star: what it can do better now. It stays for half a minute, or until
// it is touched.
void playUpgradeStar(Role& role, int star, hospital::Kind kind);
void hideUpgradeStar(Role& role);
