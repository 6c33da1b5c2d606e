#pragma once

#include <string>

#include "app/rooms/room_dialog_target.h"
#include "engine/registration.h"
#include "framework/session.h"
#include "ui/windows/dialog_screen.h"

// Sends a room to be upgraded, once nothing is missing for it. When all builders are at work, the player can
// end one of their jobs for gems: the upgrade then follows by itself.
class UIConstructionUpgrade : public SessionModule<UIConstructionUpgrade> {
 public:
    UIConstructionUpgrade();

    void confirm(const std::string& room_id);

 private:
    void offerSkip(const std::string& room_id);
    void start(const std::string& room_id);
    void cdFinished();

    // The room that waits for the builder whose job the player ends.
    std::string waiting_;
    engine::Registration builder_freed_;
};

// The window that shows what the next level brings.
class ConstructionUpgradeView final : public DialogScreen {
 public:
    explicit ConstructionUpgradeView(engine::Panel& window);
    void asked(const std::any& target, const std::any&) override;

 private:
    void show(const RoomDialogTarget& target);

    engine::Panel& window_;
};

// What a room does: it changes nothing, and shows the rooms of other players too.
class OfficeInfo final : public DialogScreen {
 public:
    explicit OfficeInfo(engine::Panel& window);
    void asked(const std::any& target, const std::any&) override;

 private:
    engine::Panel& window_;
};
