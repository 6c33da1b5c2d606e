#pragma once

#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// How one comes by red packets, for how long, and the way to those that wait.
class RedPacketView final : public DialogScreen {
 public:
    explicit RedPacketView(engine::Panel& window);

 private:
    void show();

    engine::Panel& window_;
};
