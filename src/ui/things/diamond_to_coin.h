#pragma once

#include "ui/windows/dialog_screen.h"

// Coins for gems, in packs: the larger, the cheaper.
class DiamondToCoin final : public DialogScreen {
 public:
    explicit DiamondToCoin(engine::Panel& window);
};
