#pragma once

#include <functional>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The fourth page of the books: how many patients come, when staff rest, and whether everybody keeps to one
// room. Only what is saved counts. Beside each number of patients stands what it would bring, and where they
// would wait.
class ControlView final : public DialogScreen {
 public:
    explicit ControlView(engine::Panel& page);

 private:
    // A row of buttons, of which one is chosen.
    class Choice {
     public:
        Choice(
            engine::Panel& page, const char* name, int choices, int chosen,
            std::function<void()> changed = [] {});
        int chosen() const { return chosen_; }

     private:
        int chosen_;
        Tabs buttons_;
    };
    void showOutlook();
    void showLine();

    engine::Panel& page_;
    Choice arrivals_, rest_, stay_;
    engine::Registration found_;
};
