#pragma once

#include "ui/windows/dialog_screen.h"

// The settings: music and sound, and the ways to all that a player needs only now and then.
class SettingsView final : public DialogScreen {
 public:
    explicit SettingsView(engine::Panel& window);

 private:
    void bindSwitches();
    void bindChoices();
    void showFooter();

    engine::Panel& window_;
};
