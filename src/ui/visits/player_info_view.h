#pragma once

#include <string>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"

// A look at another player: the hospital's figures, and its best staff.
class PlayerInfoView final : public DialogScreen {
 public:
    explicit PlayerInfoView(engine::Panel& window);
    // Whom, by the player's id.
    void asked(const std::any& player, const std::any&) override;

 private:
    void onOtherPlayerInfo(const Value& answer);
    void showStaff(const Value& staff);
    void showUnion(const Value& player);
    void showMember(const Value& member);

    engine::Panel& window_;
    std::string player_, name_;
    engine::Handle<> card_;
    engine::Registration listening_;
};
