#pragma once

#include "ui/windows/dialog_screen.h"

// One more builder, for gems.
class BuyBuilder final : public DialogScreen {
 public:
    explicit BuyBuilder(engine::Panel& window);

 private:
    static int price();
    static void buy();
};
