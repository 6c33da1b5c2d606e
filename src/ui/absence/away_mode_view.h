#pragma once

#include "engine/registration.h"
#include "ui/windows/dialog_screen.h"

// Whether the hospital goes on while its player is away.
class AwayModeView : public DialogScreen {
 public:
    explicit AwayModeView(engine::Panel& window);

 private:
    void show();

    engine::Panel& window_;
    engine::Registration listening_;
};
