#pragma once

#include "engine/widgets/panel.h"

// Who can be chosen on the last level of the season pass, with all that there is to know of them.
class StaffChoice {
 public:
    StaffChoice();

    void show(engine::Panel& window);
    // The one whom the player looked at last.
    int chosen() const { return chosen_; }

 private:
    void select(engine::Panel& box, int kind);
    void take(engine::Panel& window) const;

    int chosen_ = 0;
};
