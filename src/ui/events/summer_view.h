#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/events/event_shop.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The window of the summer event: how hard the next run is to be, how the present one goes, and the shop.
class SummerView final : public DialogScreen {
 public:
    explicit SummerView(engine::Panel& window);

 private:
    void showTab(int tab);
    void showAll();
    void showChoice();
    void showRun();
    // What changes with every second.
    void showTime();

    engine::Panel& window_;
    Tabs tabs_;
    EventShop shop_;
    engine::Registration changed_;
};
