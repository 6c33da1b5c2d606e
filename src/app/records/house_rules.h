#pragma once

#include "data/crowd.h"

// How the player runs the hospital: how fast patients come, and when staff take a rest.
struct HouseRules {
    // -1 while no patients are let in.
    double speed_buffer = 1;
    // By what fees and lessons go: it follows the choice while the patients change.
    CountedPace counted;
    int hp_buffer = 30;
    // Whether everybody keeps to the room where they work. The numbers are the server's.
    static constexpr int free_to_go = 1, stay = 2;
    int state = free_to_go;
    bool everybodyStays() const { return state == stay; }
    // The places of both among the choices.
    int speed_buffer_index = 4;
    int hp_buffer_index = 5;
};
