#pragma once

#include <vector>

#include "app/daily/daily_quests.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// The quests of the day: what each asks for, how far it is, what it pays, and the way there.
class DailyQuestView final : public DialogScreen {
 public:
    explicit DailyQuestView(engine::Panel& window);

 private:
    void show();
    void countDown();

    engine::Panel& window_;
    engine::Registration changed_;
};

// What these quests have paid, over the hospital. Any touch closes it.
void showDailyQuestReward(const std::vector<DailyQuest>& done);
