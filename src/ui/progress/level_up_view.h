#pragma once

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

namespace engine {
class Panel;
}

// The party for a new hospital level, in the moment in which it pays: a star rises, and beside the hospital
// stands what it opens and what it pays. It takes no tap, and covers no button.
class LevelUpView final : public SessionModule<LevelUpView> {
 public:
    LevelUpView();

 private:
    static engine::Node* show(int level);
    static void fill(engine::Panel& plate, int level);

    engine::Registration reached_, showing_;
};
