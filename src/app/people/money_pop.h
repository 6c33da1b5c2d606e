#pragma once

#include "engine/node.h"

class Role;

// Somebody has brought the hospital money: the amount rises over its head, and a few coins fly to the
// player's counter.
void playMoneyAction(Role& role, int amount);
// The same over anything else that stands on the map. False while another amount is shown there.
bool popMoney(engine::Node& node, engine::Point top, int amount);
