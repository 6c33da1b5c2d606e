#pragma once

#include "app/records.h"

// The hospital loads: nobody sees yet what stands in it, or what opens.
struct Opening {
    static constexpr Reset reset = Reset::session;

    bool goes_on = false;
    // Of the hospital at the login. What happened before and is told only now may bring another one.
    int level = 0;
};
