#pragma once

#include <functional>
#include <string>

#include "app/controls/confirm_box.h"

// What screens ask most: a ConfirmBox for each.

// One button, and one that closes.
struct NoticeBox {
    static engine::Node& show(engine::Node& asker, std::string text, std::string button,
                              std::function<void()> on_ok = {}, std::function<void()> on_close = {},
                              ConfirmBox::Look look = ConfirmBox::green);
};

// Whether to end something, with the words of the button that does. The other one goes on.
struct StopBox {
    static engine::Node& show(engine::Node& asker, std::string text, int stop, std::function<void()> on_stop,
                              std::function<void()> on_go_on = {});
};
