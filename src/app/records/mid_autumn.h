#pragma once

#include "app/records.h"

// The mid-autumn festival, while its shop stands on the map.
struct midAutumn {
    static constexpr Reset reset = Reset::session;
    bool running = false;
};
