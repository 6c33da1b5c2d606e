#include "ui/contests/stage_screens.h"

#include <utility>

#include "app/life/on_show.h"
#include "app/map/first_land.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/placing/hand.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "ui/contests/stage_doors.h"
#include "ui/contests/stage_ends.h"
#include "ui/contests/stage_map.h"

namespace {

EntryBuilding* pad() {
    return ObjectsLoader::getInstance().building("helicopter");
}

}  // namespace

StageScreens::StageScreens() {
    auto& stages = StageMgr::getInstance();
    listening_.push_back(stages.began.listen([this] { begin(); }));
    listening_.push_back(stages.over.listen([this] { end(); }));
    listening_.push_back(stages.ended.listen([this](const StageMgr::Result& result) {
        result_ = result;
        showResult();
    }));
    listening_.push_back(OnShow::getInstance().opened.listen([this] { showResult(); }));
    if (pad()) pad()->onTap([] { StageMap::getInstance().open(); });
    // One that goes on after a reload.
    if (stages.isPlay()) begin();
}

// The player may have gone visiting before the server answered.
void StageScreens::showResult() {
    using enum StageEnds::How;
    if (!result_ || !OnShow::getInstance().own()) return;
    const StageMgr::Result result = *std::exchange(result_, std::nullopt);
    if (result.how == won) showStageWon(result);
    if (result.how == failed) showStageLost(result);
    if (result.how == quit) changeBehindDoors([] { StageMap::getInstance().open(); });
}

void StageScreens::begin() {
    strip_.emplace();
    if (pad()) land(*pad());
}

// With the first patients. Then the player sees again what they looked at, or the hospital if that was the
// helicopter; unless they have gone elsewhere meanwhile.
void StageScreens::land(EntryBuilding& pad) {
    constexpr engine::Point sky{-160, 400};
    constexpr double seconds = 2.5;
    constexpr int above_all = 14400;
    constexpr engine::Point view{1361, 1290};
    const engine::Size screen = engine::stage().size();
    const bool saw_it =
        engine::Rect{0, 0, screen.width, screen.height}.contains(pad.toScreen({pad.size().width / 2, 0}));
    const engine::Point seen = saw_it ? first_land : MapMgr::getInstance().middle();
    Hand::getInstance().showNews(view);
    pad.setImage("images/plane/helicopter_pad.png");
    auto& flying = pad.parent()->add<engine::Sprite>("images/plane/helicopter_flying.png");
    flying_ = flying;
    flying.setZ(above_all);
    flying.setAnchor(pad.anchor());
    flying.setPosition(pad.position() + sky);
    flying.run(sequence(engine::moveTo(seconds, pad.position()).eased(engine::Ease::sineOut),
                        engine::call([&pad] { pad.setImage("images/plane/helicopter_open.png"); }),
                        engine::wait(0.5), engine::call([seen] {
                            const auto& map = MapMgr::getInstance();
                            const engine::Point there = map.getMapPosByPosInScreenCenter(view);
                            if (engine::distance(map.getPosition(), there) < 1)
                                Hand::getInstance().showNews(seen);
                        }),
                        engine::removeNode()));
}

void StageScreens::end() {
    strip_.reset();
    if (flying_) flying_->remove();
    if (pad()) pad()->setImage("images/plane/helicopter_normal.png");
}
