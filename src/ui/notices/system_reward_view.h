#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/scroll.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"

// Gifts of the server to everybody or to this player, a page for each.
class System_reward_view final : public DialogScreen {
 public:
    explicit System_reward_view(engine::Panel& window);

 private:
    // The number travels.
    enum Receiver { everybody = 1, player = 2 };

    void get_system_reward_lst_resp(const Value& answer);
    void get_system_reward_resp(const Value& answer);
    void addGift(const Value& gift, Receiver receiver);

    engine::Panel& window_;
    engine::PageView& gifts_;
    // What was asked for last, until the server has answered.
    struct Claim {
        int item = 0;
        std::int64_t number = 0;
    } claim_;
    engine::Registration listening_;
};
