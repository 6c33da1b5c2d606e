#pragma once

#include <vector>

#include "app/map/entry_building.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "framework/session.h"

// The board of goals in front of the hospital: a tick for each part that is done, a banner for a new one, and
// a present over it while a reward waits. Somebody comes by to hang the first goal up.
class GoalSign : public SessionModule<GoalSign> {
 public:
    // When the grounds are there.
    void begin();

 private:
    void show();
    void hangUp();
    static engine::Node* announce(int done);

    bool open_ = false, coming_ = false;
    engine::Handle<EntryBuilding> board_;
    std::vector<engine::Handle<engine::Sprite>> ticks_;
    engine::Handle<engine::Sprite> present_;
    std::vector<engine::Registration> listening_;
};
