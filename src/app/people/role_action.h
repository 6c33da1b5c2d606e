#pragma once

#include "hospital/shown.h"

class Role;

// Shows what happens to somebody: a gain that rises, a cloud of dust, a bell. Some effects are stronger when
// complete gear is behind them, and of some one sees nothing.
void addSpecialAc(Role& role, hospital::Shown shown, int parameter = 0);

// Somebody has come by an item. One after the other is shown.
void addAction(Role& role, int item);
