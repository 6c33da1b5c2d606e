#pragma once

#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"

// What the map shows of the union's quests: a flag on their building while a race runs, and a bubble with how
// far the player's own has come. Both lead to the window.
class UnionQuestSigns : public SessionModule<UnionQuestSigns> {
 public:
    void init();

 private:
    void showFlag();
    void showBubble();
    void makeBubble();
    void fillBubble();
    void slideOut();

    engine::Handle<> flag_;
    engine::Handle<engine::Panel> bubble_;
    std::vector<engine::Registration> listening_;
};
