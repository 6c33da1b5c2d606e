#pragma once

#include "app/progress/achievements.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The book of achievements: what was won last, then a page for each category with what comes next, and beside
// them the player's points and medal.
class AchievementBook final : public DialogScreen {
 public:
    explicit AchievementBook(engine::Panel& window);

 private:
    void showStanding();
    void show(int tab);
    void addRow(const AchievementRecord& record);
    void showMedal();

    engine::Panel& window_;
    Tabs tabs_;
};
