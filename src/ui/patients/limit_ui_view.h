#pragma once

#include <memory>

#include "engine/registration.h"
#include "ui/patients/limit_extra_ui_view.h"
#include "ui/windows/dialog_screen.h"

// How many patients may still come today, and how the day has gone: openWindow(DialogId::LIMIT). From here
// the player gets more.
class LimitUiView final : public DialogScreen {
 public:
    explicit LimitUiView(engine::Panel& window);

 private:
    void reflashUi();
    void countDown();

    engine::Panel& window_;
    std::unique_ptr<LimitExtraUiView> offers_;
    engine::Registration listening_;
};
