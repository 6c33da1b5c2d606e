#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/scroll.h"
#include "ui/windows/dialog_screen.h"

struct SystemGift;

// Gifts of the server to everybody or to this player, a page for each.
class GiftsView final : public DialogScreen {
 public:
    explicit GiftsView(engine::Panel& window);

 private:
    void refreshData();
    void addGift(const SystemGift& gift);

    engine::Panel& window_;
    engine::PageView& gifts_;
    bool any_shown_ = false;
    engine::Registration listed_;
};
