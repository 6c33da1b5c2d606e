#pragma once

#include "data/map/tile.h"
#include "ui/windows/card_price.h"
#include "ui/windows/dialog_screen.h"

// What a locked land costs: so many cards of each colour. Those that are missing can be bought, and then the
// land opens.
class UnlockLandView final : public DialogScreen {
 public:
    explicit UnlockLandView(engine::Panel& window);

    // The land that the player has tapped.
    void asked(const std::any& extra1, const std::any& extra2) override;

 private:
    void show();
    void unlock();

    engine::Panel& window_;
    Land land_ = Land::none;
    CardPrice cards_;
};
