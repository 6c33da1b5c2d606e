#pragma once

class Role;

// Somebody has brought the hospital money: the amount rises over its head, and a few coins fly to the
// player's counter.
void playMoneyAction(Role& role, int amount);
