// What some diseases make a patient do, apart from waiting to be cured.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// Diseases with rules of their own, by what one sees of them.
enum StrangeDisease : int {
    ill_bowels = 201004,
    villain = 203000,
    sleeper = 203003,
    ghost = 203006,
    clumsy = 203009,
    drunkard = 203010,
    mummy = 204007,
    windy = 204008,
    talker = 204009,
    gambler = 205008,
    pneumonia = 206000,
    sore_joints = 206001,
    touchy = 208008,
    forgetful = 208009,
    mermaid = 209002,
    scissorhand = 209004,
    feverish = 210006,
    sheep = 210002,
};

// Once a second.
void beStrange(Hospital& hospital, Person& person);

// A ghost screams, fades away, and is somebody else's from then on.
inline constexpr Step scream_time = milliseconds(667), haunting_time = scream_time + milliseconds(750);
void slipInto(Hospital& hospital, Person& ghost);

// The alarm clock: somebody wakes up and goes on.
bool wake(Hospital& hospital, Id patient, Id by = {});

}  // namespace hospital
