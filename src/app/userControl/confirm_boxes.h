#pragma once

#include <functional>
#include <string>
#include <utility>

#include "app/userControl/confirm_box.h"

// What screens ask and tell most: a ConfirmBox for each.

// One button, and one that closes.
struct NoticeBox {
    static engine::Node& show(engine::Node& asker, std::string text, std::string button,
                              std::function<void()> on_ok = {}, std::function<void()> on_close = {},
                              ConfirmBox::Look look = ConfirmBox::green);
};

// Yes or no: there is no other way out.
struct YesNoBox {
    static engine::Node& show(engine::Node& asker, std::string text, std::string confirm, std::string cancel,
                              std::function<void()> on_confirm, std::function<void()> on_cancel = {});
};

// A title and a longer text, in the scene on show.
struct TitledBox {
    static engine::Node& show(std::string title, std::string text, std::string button,
                              std::function<void()> on_ok = {}, ConfirmBox::Look look = ConfirmBox::green,
                              float width = 500);
};

// Gems make up for what is missing of something else: its picture, and how much it is.
struct GemsInsteadBox {
    static engine::Node& show(engine::Node& asker, std::string text, std::string button, int gems,
                              std::string picture, std::string missing, std::function<void()> on_confirm);
};

// Polishes a piece of equipment a few times or thirty, and tells what the thirty are.
struct PolishBox {
    static engine::Node& show(engine::Node& asker, std::string text, ConfirmBox::Choice once,
                              ConfirmBox::Choice often);
};

// Buys or uses something, with its picture if it has one. 0 gems are not mentioned.
struct PurchaseBox {
    static engine::Node& show(engine::Node& asker, std::string title, std::string text, int gems,
                              std::string picture, std::string button, std::function<void()> on_confirm,
                              std::function<void()> on_close = {});
};

// For what can't be undone: the player has to type "yes".
struct TypeYesBox {
    static engine::Node& show(engine::Node& asker, std::string text, std::string button,
                              std::function<void()> on_confirm);
};

// Shows what a reward is; any touch closes it.
struct RewardBox {
    static engine::Node& show(engine::Node& asker, std::string picture, std::string title, std::string name,
                              std::string description);
};
