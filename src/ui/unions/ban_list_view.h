#pragma once

#include "app/unions/union_bans.h"
#include "engine/widgets/panel.h"

// Whom the own union doesn't let in, and who has come and gone, in a box over the window that asks.
void showBans(engine::Panel& window, UnionBans::Tab tab);
