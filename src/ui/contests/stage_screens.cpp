/*
 * Follows the signals of StageMgr and turns them into what is seen on the map. `began` puts up the
 * strip and lands the helicopter, `over` takes both away, and `ended` brings the result or, after
 * quitting, the stage map. The registrations are kept in listening_. The pad is looked up anew
 * each time, as there may be none.
 */
#include "ui/contests/stage_screens.h"

#include "app/life/on_show.h"
#include "app/map/first_land.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/views/attention.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "ui/contests/stage_doors.h"
#include "ui/contests/stage_ends.h"
#include "ui/contests/stage_map.h"
#include "ui/windows/doing.h"

namespace {

EntryBuilding* pad() {
    return ObjectsLoader::getInstance().building("helicopter");
}

}  // namespace

StageScreens::StageScreens() {
    auto& stages = StageMgr::getInstance();
    listening_.push_back(stages.began.listen([this] { begin(); }));
    listening_.push_back(stages.over.listen([this] { end(); }));
    listening_.push_back(stages.ended.listen(showResult));
    if (pad()) pad()->onTap([] { StageMap::getInstance().open(); });
    // One that goes on after a reload.
    if (stages.isPlay()) begin();
}

// Only a stage that was won or lost is told. After quitting, the map of stages opens again,
// provided the player's own hospital is on show. The result is copied into the callback, so it
// doesn't hang on the signal's argument.
void StageScreens::showResult(const StageMgr::Result& result) {
    using enum StageEnds::How;
    if (result.how != quit) {
        tellResult([result] { return result.how == won ? showStageWon(result) : showStageLost(result); });
    } else if (OnShow::getInstance().own()) {
        changeBehindDoors([] { StageMap::getInstance().open(); });
    }
}

void StageScreens::begin() {
    strip_.emplace();
    if (pad()) land(*pad());
}

// With the first patients, and before the player's eyes. Then they see again what they looked at, or the
// hospital if that was the helicopter.
void StageScreens::land(EntryBuilding& pad) {
    constexpr engine::Point sky{-160, 400};
    constexpr double seconds = 2.5;
    constexpr int above_all = 14400;
    constexpr engine::Point view{1361, 1290};
    auto& map = MapMgr::getInstance();
    const engine::Size screen = engine::stage().size();
    // While the player is busy with places the map isn't moved under their hands; the helicopter
    // still lands.
    if (Attention::getInstance().doing() != Attention::Doing::places) {
        if (engine::Rect{0, 0, screen.width, screen.height}.contains(pad.toScreen({pad.size().width / 2, 0})))
            map.moveToFocus(first_land);
        // Three seconds: the flight, and the half second that the helicopter stands before its
        // sprite goes.
        map.glance(view, seconds + 0.5);
    }
    pad.setImage("images/plane/helicopter_pad.png");
    auto& flying = pad.parent()->add<engine::Sprite>("images/plane/helicopter_flying.png");
    flying_ = flying;
    flying.setZ(above_all);
    flying.setAnchor(pad.anchor());
    flying.setPosition(pad.position() + sky);
    // The pad takes its open picture on touchdown, while the flying sprite still covers it for
    // half a second, so there is no gap between the two.
    flying.run(sequence(engine::moveTo(seconds, pad.position()).eased(engine::Ease::sineOut),
                        engine::call([&pad] { pad.setImage("images/plane/helicopter_open.png"); }),
                        engine::wait(0.5), engine::removeNode()));
}

void StageScreens::end() {
    strip_.reset();
    // If the stage ends in mid-flight, removing the sprite also drops the rest of its sequence,
    // which would otherwise set the open picture after the normal one.
    if (flying_) flying_->remove();
    if (pad()) pad()->setImage("images/plane/helicopter_normal.png");
}
