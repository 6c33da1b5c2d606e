#pragma once

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// The party for a new hospital level, in the moment in which it pays: its number bursts in, and below that
// stands what it opens and what it pays. It takes no tap, and covers no button.
class LevelUpView final : public SessionModule<LevelUpView> {
 public:
    LevelUpView();

 private:
    static engine::Node* show(int level);

    engine::Registration reached_, showing_;
};
