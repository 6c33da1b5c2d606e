/*
 * Registers with Attention how news of an achievement is shown: the id is looked up in the table
 * and a plate is raised with its icon, name, target and points. The registration is kept as a
 * member, so it lasts as long as this module.
 */
#include "ui/honours/achievement_news.h"

#include <string>

#include "app/views/attention.h"
#include "app/views/goods.h"
#include "app/views/send_once.h"
#include "data/lang.h"
#include "data/quests.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "ui/windows/news_plate.h"

using engine::widget;

AchievementNews::AchievementNews() {
    showing_ = Attention::getInstance().show(News::achievement, [](int id) -> engine::Node* {
        const auto* const achievement = AchievementRow::get(id);
        // An id that the table does not know raises no plate.
        if (!achievement) return nullptr;
        constexpr double is_read = 6;
        return raisePlate(
            "ui/achievement_news.layout",
            [achievement](engine::Panel& plate) {
                widget<engine::Sprite>(plate, "icon")
                    .setImage("achievement/achieve_icon/" + std::string(achievement->image) + ".png");
                widget<engine::Label>(plate, "name").setText(getlang(achievement->name));
                const int reached = achievement->target_1;
                // A target of 1 is left blank, while one of 100 is written out.
                widget<engine::Label>(plate, "progress").setText(reached > 1 ? shortNumber(reached) : "");
                widget<engine::Label>(plate, "points")
                    .setText("+" + std::to_string(achievement->point_reward));
            },
            [] { sendOnce("achievement_finish_lst"); }, is_read);
    });
}
