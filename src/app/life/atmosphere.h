#pragma once

#include "engine/registration.h"
#include "framework/session.h"

// What lies under everything else: the air in the house and, far away in it, steps, doors and voices. A full
// waiting room murmurs, at the latest when a piece of music ends, and where nobody waits one hears the birds
// outside. Where few patients are, all of that is nearer, and the music further away. Behind whatever covers
// the hospital, its music is a little further away, too, and the air stays.
class Atmosphere : public SessionModule<Atmosphere> {
 public:
    ~Atmosphere();
    void begin();

 private:
    float bustle_ = 0;  // from 0, with a handful of patients, to 1; it takes its time
    engine::Registration listening_, covering_;
};
