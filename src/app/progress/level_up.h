#pragma once

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"

// A new level of the hospital: tells of what it brings, and fetches what the server has ready
// from that level on. It also counts how long players stay on each.
class LevelUps final : public SessionModule<LevelUps> {
 public:
    void begin();
    // The player sees the hospital: now they hear of what it reached while it loaded.
    void catchUp();

    // From which level to which: it may have passed several at once.
    engine::Signal<int, int> reached;

 private:
    void rise(int before, int level);

    int rises_from_ = 0;
    engine::Registration listening_;
};
