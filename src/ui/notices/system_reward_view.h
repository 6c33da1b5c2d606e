#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/scroll.h"
#include "ui/windows/dialog_screen.h"

struct SystemGift;

// Gifts of the server to everybody or to this player, a page for each.
class System_reward_view final : public DialogScreen {
 public:
    explicit System_reward_view(engine::Panel& window);

 private:
    void reflashData();
    void addGift(const SystemGift& gift);

    engine::Panel& window_;
    engine::PageView& gifts_;
    bool any_shown_ = false;
    engine::Registration listed_;
};
