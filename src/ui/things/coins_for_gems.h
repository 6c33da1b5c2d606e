#pragma once

#include "ui/windows/dialog_screen.h"

// Coins for gems, in packs: the larger, the cheaper.
class CoinsForGems final : public DialogScreen {
 public:
    explicit CoinsForGems(engine::Panel& window);
};
