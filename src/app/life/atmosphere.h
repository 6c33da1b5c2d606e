#pragma once

#include "engine/registration.h"
#include "framework/session.h"

// What lies under everything else: the air in the house, the voices of all who are in it, the louder the more
// there are, and far away steps, a door, a trolley, a telephone. Where nobody waits one hears the birds
// outside. Where few patients are, all but the voices is nearer, and the music further away. Behind whatever
// covers the hospital, its music is a little further away, too, and air and voices stay.
class Atmosphere : public SessionModule<Atmosphere> {
 public:
    ~Atmosphere();
    void begin();

 private:
    float bustle_ = 0;  // from 0, with a handful of patients, to 1; it takes its time
    engine::Registration listening_, covering_;
};
