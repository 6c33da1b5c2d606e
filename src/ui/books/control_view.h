#pragma once

#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The fourth page of the books: how many patients come, when staff rest, and whether everybody keeps to one
// room. Only what is saved counts.
class ControlView final : public DialogScreen {
 public:
    explicit ControlView(engine::Panel& page);

 private:
    // A row of buttons, of which one is chosen.
    class Choice {
     public:
        Choice(engine::Panel& page, const char* name, int choices, int chosen);
        int chosen() const { return chosen_; }

     private:
        int chosen_;
        Tabs buttons_;
    };
    Choice arrivals_, rest_, stay_;
};
