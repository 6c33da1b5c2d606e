#pragma once

#include <string>

#include "engine/widgets/panel.h"
#include "ui/windows/explanation.h"

struct UnionQuest;
struct UnionQuestSlot;

// A quest that the player looks at: a place on the board, or what a member does; or none.
struct ChosenQuest {
    int pos = 0;
    std::string pid = {};
    bool operator==(const ChosenQuest&) const = default;
};

// The chosen quest, and all that the player can do with it.
class UnionQuestPanel {
 public:
    // In the place that the page keeps for it. Its questions lie over the whole window.
    UnionQuestPanel(engine::Panel& page, engine::Panel& window);

    void show(const ChosenQuest& chosen);
    // A second has passed.
    void countDown(const ChosenQuest& chosen);

 private:
    engine::Panel& make(const char* form);
    void showNothing();
    void showOffer(const UnionQuestSlot& slot);
    void showTraits(engine::Panel& form, const UnionQuestSlot& slot);
    void showComing(const UnionQuestSlot& slot);
    void showRunning(const UnionQuest& quest);
    void take(const UnionQuestSlot& slot);
    void buyAnother();

    engine::Panel& page_;
    engine::Panel& window_;
    engine::Panel& place_;
    Explanation explanation_;
};
