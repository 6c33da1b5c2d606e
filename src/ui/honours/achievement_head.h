#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// The player chooses a face to be seen with. Most have to be unlocked with an achievement.
class AchievementHead final : public DialogScreen {
 public:
    explicit AchievementHead(engine::Panel& window);

 private:
    void initItem();
    engine::Node& faceOf(int head) const;
    void select(int head);
    void showAchievement(int head);
    void refreshHead();

    engine::Panel& window_;
    int selected_ = 0, current_ = 0;
    engine::Registration changed_;
};
