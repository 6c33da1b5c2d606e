#pragma once

#include <vector>

#include "data/event_shops.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// The shop of an event of the year: what was collected, and the goods for it. It fills `place`, a panel of
// 840 by 470 points in any window, and tells with the window's "?" how the event goes.
//
//     EventShop shop_{window, widget<Panel>(window, "shop"), Season::summer};
class EventShop {
 public:
    EventShop(engine::Panel& window, engine::Panel& place, Season season);

 private:
    void keepHours();
    void makeGoods();
    void show();
    void showPurses(engine::Panel& purses, const char* pattern) const;
    void showGood(const EventGood& good);
    void showTrade(engine::Panel& box, const EventGood& good) const;
    void take(const EventGood& good);
    void offerGems(const EventGood& good, const EventTrade& offer);

    engine::Panel& window_;
    engine::Panel* shop_ = nullptr;
    const std::vector<EventGood> goods_;
    const Season season_;
    engine::Handle<> box_;
    std::vector<engine::Registration> listening_;
};

// A window that is its shop alone.
template <Season season>
class EventShopWindow final : public DialogScreen {
 public:
    explicit EventShopWindow(engine::Panel& window);

 private:
    EventShop shop_;
};
