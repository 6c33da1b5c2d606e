/*
 * Sets up a session on the screen and starts its connection. The constructor begins the shared
 * services, builds the layers and connects last, because what connect starts relies on the layers:
 * the login frame is put into one of them, and on phones the loading frame must already listen
 * when the login is answered. Later, rises in level are passed to TileMgr, and unused pictures are
 * dropped every 60 seconds.
 */
#include "ui/session/game_scene.h"

#include "app/app.h"
#include "app/config/game_config.h"
#include "app/config/layers.h"
#include "app/hospital_info.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/scenes/leaving.h"
#include "app/server_link.h"
#include "app/views/system_box.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/waiting_veil.h"
#include "engine/engine.h"
#include "engine/image_cache.h"
#include "engine/stage.h"
#include "shell/shell.h"
#include "ui/session/loading_frame.h"
#include "ui/session/login_frame.h"
#include "ui/session/server_notices.h"

namespace {
// After a new start of the hospital, what the last session stored has to be cleared first.
constexpr double reset_pause = 1;
// How often the pictures of windows that have closed are let go.
constexpr double seconds_between_cleanups = 60;
}  // namespace

GameScene::GameScene() {
    setAnchor({0, 0});
    setSize(engine::stage().size());
    GameConfig::getInstance().begin();
    ServerNotices::getInstance().begin();
    SystemBox::getInstance().initScene(*this);
    // Kept in listening_, so that the listening lasts as long as the scene.
    listening_.push_back(HospitalInfo::getInstance().listen(HospitalKey::level, [](std::int64_t level, int) {
        TileMgr::getInstance().receivedLevelUpFromHospital(static_cast<int>(level));
    }));
    listenToBackKey(*this);
    every(seconds_between_cleanups, [] { engine::images().dropUnused(); });
    buildLayers();
    connect();
}

void GameScene::buildLayers() {
    auto& layers = UILayers::getInstance();
    // The map is begun here, and its layer is made before those for the windows and tips.
    layers.initMapLayer(*this, MapMgr::getInstance().begin());
    layers.initLayer(*this);
    ToastTips::getInstance().begin(*layers.getLayer(tips_layer));
    WaitingVeil::getInstance().begin(*layers.getLayer(tips_layer));
    LoadingFrame::getInstance().begin(*layers.getLayer(loading_layer));
}

void GameScene::connect() {
    // Elsewhere than on a phone the login frame takes over, and no connection is made here.
    if (!shell().isPhone()) {
        return LoginFrame::getInstance().begin(*UILayers::getInstance().getLayer(loading_effect_layer));
    }
    // The flag stays set until the loading has finished, so a scene made anew before that waits
    // the second again.
    if (app().starts_over) {
        once(reset_pause, [] { ServerLink::getInstance().connect(); });
    } else {
        ServerLink::getInstance().connect();
    }
}
