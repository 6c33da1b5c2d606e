#pragma once

#include "app/views/second_tap.h"
#include "data/map/tile.h"
#include "engine/registration.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"

// What a locked land costs: so many cards of each colour. Those that are missing can be bought, and then the
// land opens.
class UnlockLand final : public DialogScreen {
 public:
    explicit UnlockLand(engine::Panel& window);
    ~UnlockLand() override;

    // The land that the player has tapped.
    void asked(const std::any& extra1, const std::any& extra2) override;

 private:
    void OnOpenDialog(Land land);
    void show();
    void buy(std::size_t colour);
    void gem_to_card_resp(const Value& answer);
    void unlock();

    engine::Panel& window_;
    Land land_ = Land::none;
    SecondTap second_tap_;
    engine::Registration answers_;
};
