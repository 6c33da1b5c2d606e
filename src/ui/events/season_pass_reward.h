#pragma once

#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// All that the season pass has paid at once.
class SeasonPassReward final : public DialogScreen {
 public:
    explicit SeasonPassReward(engine::Panel& window);
};
