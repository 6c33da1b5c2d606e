#pragma once

#include <cstddef>
#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// A hospital that hasn't opened yet: a ribbon in its gate, the movers' boxes, the chalk around the place of
// the first desk, and three who would like to come in. The first room cuts the ribbon, and the first desk has
// its first patients: them.
//
// One sees the whole hall first, then who waits at its gate, and from the second room on the hospital as it
// grows, until the player moves the map.
class FirstDay : public SessionModule<FirstDay> {
 public:
    void begin();

 private:
    void prepare();
    void look();
    void glideToGate();
    void comeIn();
    void keepInView();

    std::vector<engine::Handle<>> things_, visitors_;
    // In seconds, and how many rooms the player has been shown.
    double sees_hall_ = 0;
    std::size_t shown_ = 0;
    engine::Registration opening_, looking_, coming_in_, keeping_;
};
