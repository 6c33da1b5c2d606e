#pragma once

#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"

// The moment of a new hospital level: what it opens and what it pays. The hospital
// goes on below it.
class LevelUpView final : public SessionModule<LevelUpView> {
 public:
    LevelUpView();

 private:
    engine::Node* show(int level);
    static void fill(engine::Panel& card, int level);
    // Its pictures come one after the other; a tap shows all at once.
    void surprise(engine::Panel& card);
    void appear(engine::Node& part, double after);
    void showAll();

    engine::Registration reached_, showing_;
    std::vector<engine::Handle<>> appearing_;
};
