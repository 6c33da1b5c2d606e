#pragma once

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

    engine::Panel& window_;
    engine::Registration changed_;
};
