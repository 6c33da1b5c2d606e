// What comes of a step of a treatment: the cure value, the fee, the next step, and how everybody takes it.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// So long somebody lies in the coffin that a mummy has left for it.
inline constexpr int coffin_seconds = 60;

// A step that is just ending.
struct Work {
    Person& patient;
    Person& member;
    Room& room;
    // The cure value until now, from now on, and for a full recovery.
    int before = 0, rate = 0, needed = 0;
    bool reached = false;  // the patient needs no more of its kind
    bool miracle = false;

    int gain() const { return rate - before; }
    void complete() { rate = needed, reached = true; }
};

// A patient's countdown has ended.
void finishCare(Hospital& hospital, Person& patient);

// What the member's work comes to. Nothing changes yet but what chance has decided.
void reckon(Hospital& hospital, Work& work);
// The patient pays, and goes on to its next room, home, or where nobody is cured any more.
void handleResult(Hospital& hospital, const Work& work);
// Both feel the work: it takes energy, and charm does the patient good.
void feelWork(Hospital& hospital, const Work& work);

}  // namespace hospital
