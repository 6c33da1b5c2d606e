#pragma once

#include <string>
#include <vector>

#include "app/rooms/room_dialog_target.h"
#include "ui/rooms/choices.h"
#include "ui/rooms/room_facts.h"
#include "ui/windows/dialog_screen.h"

// Sends a room to be upgraded, once nothing is missing for it. When all builders are at work, the player can
// end one of their jobs for gems: the upgrade then follows by itself.
struct RoomUpgrade {
    static void confirm(const std::string& room_id);
};

// The window that shows what the next level brings.
class RoomUpgradeView final : public DialogScreen {
 public:
    explicit RoomUpgradeView(engine::Panel& window);
    void asked(const std::any& target, const std::any&) override;

 private:
    void show();
    void showUpgraded(int later);
    void showOthers(const std::vector<Choice>& all);
    void showGain(std::vector<RoomFigure>& figures, const RoomLevelRow* next, const HourBrought& brought,
                  const std::vector<Choice>& all);
    bool isOnlyOne() const;

    engine::Panel& window_;
    RoomDialogTarget target_;
};

// What a room does: it changes nothing, and shows the rooms of other players too.
class RoomInfoView final : public DialogScreen {
 public:
    explicit RoomInfoView(engine::Panel& window);
    void asked(const std::any& target, const std::any&) override;

 private:
    engine::Panel& window_;
};
