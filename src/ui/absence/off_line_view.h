#pragma once

#include "engine/registration.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"

// Whether the hospital goes on while its player is away.
class OffLineView : public DialogScreen {
 public:
    explicit OffLineView(engine::Panel& window);

 private:
    void offline_mode_resp(const Value& answer);
    void show();

    engine::Panel& window_;
    bool on_ = true;
    engine::Registration listening_;
};
