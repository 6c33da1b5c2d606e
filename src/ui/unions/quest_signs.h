#pragma once

#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"

// What the map shows of the union's quests: on their building, a flag while a race runs and a present while a
// prize of it waits, and a bubble with how far the player's own has come. All lead to the window.
class UnionQuestSigns : public SessionModule<UnionQuestSigns> {
 public:
    void begin();

 private:
    void showRace();
    void showBubble();
    void makeBubble();
    void fillBubble();
    void slideOut();

    engine::Handle<> flag_, prize_;
    engine::Handle<engine::Panel> bubble_;
    std::vector<engine::Registration> listening_;
};
