#pragma once

#include "ui/windows/dialog_screen.h"

// One more builder, for gems.
class BuyWorker final : public DialogScreen {
 public:
    explicit BuyWorker(engine::Panel& window);

 private:
    static int price();
    static void buy();
};
