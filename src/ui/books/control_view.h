#pragma once

#include <functional>
#include <optional>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "hospital/outlook.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The fourth page of the books: how many patients come, when staff rest, and whether everybody keeps to one
// room. Only what is saved counts. What each number of patients would bring, and where they would wait, the
// hospital tries out while the page is open: what is chosen comes first. As long as the hospital stays the
// same, so do the answers.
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
    void lookAhead();
    void showOutlook(int choice);
    void showLine();

    engine::Panel& page_;
    Choice arrivals_, rest_, stay_;
    int trying_ = 0;  // of the choices of arrivals
    std::optional<hospital::Outlook> outlook_;
    engine::Registration looking_;
};
