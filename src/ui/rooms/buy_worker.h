#pragma once

#include "ui/shell/dialog_screen.h"

// One more builder, for gems.
class BuyWorker final : public DialogScreen {
 public:
    explicit BuyWorker(engine::Panel& window);

 private:
    static int price();
    static void buy();
};
