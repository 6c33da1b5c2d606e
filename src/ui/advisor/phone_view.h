#pragma once

#include <map>
#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// Who is on the phone, along the lower edge: a tap answers one of them.
class PhoneView final : public DialogScreen {
 public:
    explicit PhoneView(engine::Panel& window);

 private:
    void showCalls();
    void makeRoom();
    void moveUp(const std::map<int, engine::Point>& before);

    engine::Panel& window_;
    std::vector<int> row_;                   // the calls, as they stand
    std::map<int, engine::Handle<>> cards_;  // by their calls
    int at_rest_ = 0;                        // the player's hands, in seconds
    engine::Registration changed_, touched_;
};
