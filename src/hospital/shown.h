// What one sees on people when something happens to them. How each looks stands in
// app/people/role_action.cpp, and what the parameter of a happening says depends on it: an amount, or the
// level of the gear behind it.
#pragma once

namespace hospital {

enum class Shown : int {
    nothing = 0,
    reads = 1,
    charmed = 2,
    is_first = 4,  // of all patients that ever come
    steals = 7,
    robbed = 8,
    screams = 9,
    possessed = 10,
    in_coffin = 11,
    uses_skill = 14,  // the parameter is the skill
    gains_cure = 15,
    mood_changes = 17,
    feels_trait = 19,  // the parameter is the trait
    lost_to_traits = 20,
    gains_snowball = 21,
    called_in = 22,
    gains_packet = 23,
    sacrifices = 24,
    gains_points = 25,
    miracle = 26,
    charge_grows = 27,  // how far a skill is charged, of ten
    cared_for = 29,
    drinks_coffee = 30,
    sacks_doctor = 31,
    suspended = 32,
    gains_moon_cake = 34,
    startled = 35,  // 1: it slips, 2: somebody frightens it
    passes_cure_on = 36,
    gains_energy = 37,
    drinks_tea = 38,
    protected_from_death = 39,
    in_wool = 40,
    treated_in_line = 41,
    chatters = 42,
    weakened = 43,
    gets_candy = 46,
    gives_candy = 47,
    takes_candy = 48,
    forgets = 49,
    gambles = 50,
    glows = 51,
    gains_from_glow = 52,
    learns_from_other = 53,
    fully_cured = 55,
    shines = 56,  // on whoever got into something
    // These came with no number of their own.
    gains_experience = 102,
    transforms = 103,
    vanishes = 104,
    appears = 105,
    sweeps = 106,    // a cleaner who is quicker than others
    is_found = 107,  // an arrow points at whom the player looks for
    pleased = 108,
    displeased = 109,
    vanishes_pink = 110,
    appears_pink = 111,
    leaps = 112,
    leaps_pink = 113,
    sweeps_all = 114,
    wakes_up = 115,
    gains_party_points = 116,
};

}  // namespace hospital
