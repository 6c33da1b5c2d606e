#include "ui/progress/goal_sign.h"

#include "app/config/game_config.h"
#include "app/dataModel/hospital_info.h"
#include "app/map/objects_loader.h"
#include "app/progress/stage_target.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"

namespace {

constexpr int parts = 3;
constexpr int one_done = 603062, all_done = 603063;
constexpr double rise = 0.3, rest = 3;

engine::Point placeOfTick(int tick) {
    return {10 + 20.f * static_cast<float>(tick), 80 - 10.f * static_cast<float>(tick)};
}

}  // namespace

void GoalSign::init() {
    EntryBuilding* const board = ObjectsLoader::getInstance().building("mainquest");
    if (!board) return;
    board_ = *board;
    for (int tick = 0; tick < parts; ++tick) {
        auto& sprite = board->add<engine::Sprite>("img/goals_tick.png");
        sprite.setAnchor({0, 0});
        sprite.setScale(0.5f);
        sprite.setPosition(placeOfTick(tick));
        ticks_.push_back(sprite);
    }
    listening_.push_back(StageTarget::getInstance().changed.listen([this] { show(); }));
    listening_.push_back(StageTarget::getInstance().part_done.listen([this] { announce(); }));
    show();
}

void GoalSign::show() {
    if (!board_) return;
    const bool open = HospitalInfo::getInstance().GetLevel() >= StageTarget::opens_at;
    board_->setImage(open ? "img/goals_activated.png" : "img/goals_inactivated.png");
    const int done = open ? StageTarget::getInstance().partsDone() : 0;
    for (int tick = 0; tick < parts; ++tick) {
        if (ticks_[static_cast<std::size_t>(tick)])
            ticks_[static_cast<std::size_t>(tick)]->setVisible(tick < done);
    }
}

void GoalSign::announce() {
    engine::Node* const layer = UILayerInit::getInstance().GetUILayer(window_layer);
    if (!layer || HospitalInfo::getInstance().GetLevel() < StageTarget::opens_at) return;
    auto& banner = engine::loadLayout(*layer, "ui/goal_reached.layout");
    const bool all = StageTarget::getInstance().partsDone() == parts;
    engine::widget<engine::Label>(banner, "words").setText(getlang(all ? all_done : one_done));
    engine::widget<engine::Button>(banner, "open").onClick([] { openWindow(DialogId::TARGET_INFO); });
    banner.arrange();
    banner.setAnchor({0.5f, 1});
    const float middle = engine::stage().size().width / 2, height = banner.size().height;
    banner.setPosition({middle, 0});
    banner.setOpacityPassedOn(true);
    banner.run(sequence(engine::moveTo(rise, {middle, 1.5f * height}), engine::wait(rest),
                        engine::moveTo(rise, {middle, 0}), engine::removeNode()));
}
