#include "ui/honours/achievement_news.h"

#include <string>

#include "app/progress/achievements.h"
#include "app/views/send_once.h"
#include "data/lang.h"
#include "data/quests.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "ui/windows/news_plate.h"

using engine::widget;

void AchievementNews::begin() {
    ticking_ = engine::scheduler().every(1, [this] { showComplete(); });
    showComplete();
}

void AchievementNews::showComplete() {
    auto& achievements = Achievements::getInstance();
    if (!achievements.hasNews() || !NewsPlate::mayRaise(Voice::achievement)) return;
    const auto news = achievements.takeNews();
    const auto* const achievement = news ? AchievementRow::get(*news) : nullptr;
    if (!achievement) return;
    achievements.setNewsInBook(achievement->big_type);
    NewsPlate::getInstance().raise(
        "ui/achievement_news.layout",
        [&](engine::Panel& plate) {
            widget<engine::Sprite>(plate, "icon")
                .setImage("achievement/achieve_icon/" + std::string(achievement->image) + ".png");
            widget<engine::Label>(plate, "name").setText(getlang(achievement->name));
            widget<engine::Label>(plate, "points").setText("+" + std::to_string(achievement->point_reward));
        },
        [] { sendOnce("achievement_finish_lst"); });
}
