#pragma once

#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"

// The moment of a new hospital level: what it opens and what it pays. It comes when the player has nothing
// else before them, and the hospital goes on below it.
class LevelUpView final : public SessionModule<LevelUpView> {
 public:
    LevelUpView();

 private:
    // Several come one after the other.
    void present();
    void wait();
    void showWhenFree();
    void show(int level);
    static void fill(engine::Panel& card, int level);
    // Its pictures come one after the other; a tap shows all at once.
    void surprise(engine::Panel& card);
    void appear(engine::Node& part, double after);
    void showAll();

    engine::Registration reached_, landed_, waiting_;
    std::vector<engine::Handle<>> appearing_;
};
