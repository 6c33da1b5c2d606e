#pragma once

#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// A hospital that hasn't opened yet: a ribbon in its gate, the movers' boxes, the chalk around the place of
// the first desk, and three who would like to come in. The first room cuts the ribbon, and the first desk has
// its first patients: them.
class FirstDay : public SessionModule<FirstDay> {
 public:
    void begin();

 private:
    void prepare();
    void look();
    void stepBack();
    void comeIn();

    std::vector<engine::Handle<>> things_, visitors_;
    engine::Registration opening_, looking_, coming_in_;
};
