#pragma once

#include <map>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// What the race pays at its milestones: of each that the union has passed, the player chooses one thing, and
// takes all that are chosen at once.
class UnionRewardView final : public DialogScreen {
 public:
    UnionRewardView(engine::Panel& page, engine::Panel& window);

 private:
    void showAll();
    void showChoices(engine::Node& column, int tier);
    void choose(int tier, int choice);

    engine::Panel& page_;
    int waiting_;                // how many rewards, as last heard
    std::map<int, int> chosen_;  // by the milestone: the first or the second
    engine::Registration rewarded_, changed_;
};
