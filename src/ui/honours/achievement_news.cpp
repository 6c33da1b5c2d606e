#include "ui/honours/achievement_news.h"

#include <string>

#include "app/config/game_config.h"
#include "app/progress/achievement_view.h"
#include "app/progress/guide_mgr.h"
#include "app/sound/sound_manager.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "data/quests.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "ui/progress/quest_view.h"
#include "ui/windows/dialog_manager.h"

using engine::widget;

namespace {

// A window that opens meanwhile covers it, not the other way round.
constexpr int below_windows = -1;
constexpr double fade = 0.1, rise = 0.2, shown = 4;
constexpr float above_edge = 20;
// Somebody may stand there with the news of a done quest.
constexpr float above_runner = 108;
// Where the main quest asks to be claimed, it isn't covered.
constexpr float beside_quest = 30;

}  // namespace

void AchievementNews::init() {
    ticking_ = engine::scheduler().every(1, [this] { showComplete(); });
    showComplete();
}

void AchievementNews::showComplete() {
    engine::Node* const layer = UILayerInit::getInstance().GetUILayer(window_layer);
    // Nothing lies over what the tutorial points at, nor over the buttons of a window.
    if (plate_ || !layer || !GuideMgr::getInstance().isOver()) return;
    if (!DialogManager::getInstance().isFree()) return;
    auto& achievements = AchievementView::getInstance();
    const auto news = achievements.takeNews();
    const auto* const achievement = news ? vexa_table_chengjiu::get_data(*news) : nullptr;
    if (!achievement) return;
    achievements.setNewsInBook(achievement->big_type);
    SoundManager::getInstance().playSound(SOUND_TYPE::ACH_POD);

    engine::Panel& plate = engine::loadLayout(*layer, "ui/achievement_news.layout", below_windows);
    plate_ = plate;
    widget<engine::Sprite>(plate, "icon")
        .setImage("achievement/achieve_icon/" + std::string(achievement->chengjiu_img) + ".png");
    widget<engine::Label>(plate, "name").setText(getlang(achievement->chengjiu_name));
    widget<engine::Label>(plate, "points").setText("+" + std::to_string(achievement->point_reward));
    plate.arrange();
    const float middle = engine::stage().size().width / 2 + beside_quest, half = plate.size().height / 2;
    const float foot = QuestNews::getInstance().runner() ? above_runner : above_edge;
    plate.setPosition({middle, -half});
    plate.setOpacityPassedOn(true);
    plate.setOpacity(0);
    plate.run(sequence(
        engine::fadeIn(fade), engine::moveTo(rise, {middle, half + foot}), engine::call([this, &plate] {
            engine::spriteFrames().load("achievement/cjtx.plist");
            widget<engine::Sprite>(plate, "light")
                .run(sequence(engine::wait(0.1),
                              repeatForever(animate(engine::framesOf("cjtx_%04d", 1.0 / 24)))));
            widget<engine::Button>(plate, "read_more").onClick([this] { open(); });
        }),
        engine::wait(shown - fade - rise), engine::fadeOut(fade), engine::removeNode()));
}

void AchievementNews::open() {
    if (plate_) plate_->remove();
    DialogManager::getInstance().askFirst("achievement_finish_lst", DialogId::Achievement);
}
