#pragma once

class Role;

// Effects on people that others name. From 101 on they came with no number of their own.
enum PlayedEffect : int {
    cure_succeeds = 101,
    gains_experience = 102,
    turns_into_another = 103,
    vanishes = 104,
    appears = 105,
    sweeps = 106,  // a cleaner who is quicker than others
    sweeps_all = 114,
    is_found = 107,  // an arrow points at whom the player looks for
    is_pleased = 108,
    is_displeased = 109,
    wakes_up = 115,
    is_first = 4,       // of all patients that ever come
    charge_grows = 27,  // how far a skill is charged, of ten
};

// Shows an effect on somebody, by its number: a gain that rises, a cloud of dust, a bell. What `parameter`
// says depends on the number: an amount, or the level of the gear behind it, which makes some effects
// stronger. Numbers without an effect show nothing.
void addSpecialAc(Role& role, int number, int parameter = 0);

// Somebody has come by an item. One after the other is shown.
void addAction(Role& role, int item);
