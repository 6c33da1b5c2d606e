#pragma once

#include "engine/registration.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"

// Whether the hospital goes on while its player is away.
class AwayModeView : public DialogScreen {
 public:
    explicit AwayModeView(engine::Panel& window);

 private:
    void onOfflineMode(const Value& answer);
    void show();

    engine::Panel& window_;
    bool on_ = true;
    engine::Registration listening_;
};
