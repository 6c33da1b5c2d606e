#include "ui/contests/stage_screens.h"

#include "app/contests/stage_mgr.h"
#include "app/map/objects_loader.h"
#include "net/events.h"
#include "net/message_handler.h"
#include "ui/contests/stage_doors.h"
#include "ui/contests/stage_ends.h"
#include "ui/contests/stage_map.h"

namespace {

// The helicopter brings the patients.
void land(bool runs) {
    if (auto* const helicopter = ObjectsLoader::getInstance().building("helicopter"))
        helicopter->setImage(runs ? "images/plane/helicopter_open.png"
                                  : "images/plane/helicopter_normal.png");
}

}  // namespace

StageScreens::StageScreens() {
    auto& stages = StageMgr::getInstance();
    listening_.push_back(stages.began.listen([this] { begin(); }));
    listening_.push_back(stages.over.listen([this] { end(); }));
    listening_.push_back(stages.ended.listen([](const StageMgr::Result& result) {
        using enum StageEnds::How;
        if (result.how == won) showStageWon(result);
        if (result.how == failed) showStageLost(result);
        if (result.how == quit) changeBehindDoors([] { StageMap::getInstance().open(); });
    }));
    listening_.push_back(MessageHandler::getInstance().RegisterCallbackByName<g_c2c_show_stage_map>(
        [](const g_c2c_show_stage_map&) { StageMap::getInstance().open(); }));
    // One that goes on after a reload.
    if (stages.isPlay()) begin();
}

void StageScreens::begin() {
    strip_.emplace();
    land(true);
}

void StageScreens::end() {
    strip_.reset();
    land(false);
}
