#include "app/map/plot_locks.h"

#include <string>

#include "app/config/game_config.h"
#include "app/map/tile_mgr.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "engine/widgets/button.h"
#include "net/events.h"

namespace {

constexpr int busy_editing = 630507, level_too_low = 502800, land_opened = 600270;

// The map can be dragged from here too: then it is no tap.
class Lock final : public engine::Button {
 public:
    explicit Lock(const std::string& picture)
        : Button({.normal = {picture + "_n.png"}, .pressed = {picture + "_c.png"}}) {
        setSwallowsTouches(false);
    }

    bool touched(const engine::Touch& touch) override {
        engine::Touch seen = touch;
        if (!touch.tap) seen.phase = engine::Touch::Phase::cancelled;
        return Button::touched(seen);
    }
};

void tap(Land land) {
    const int id = static_cast<int>(land);
    switch (TileMgr::getInstance().tapPlotLock(land)) {
        case TileMgr::PlotTap::nothing:
            return;
        case TileMgr::PlotTap::editing:
            return ToastTips::getInstance().AddItem(getlang(busy_editing));
        case TileMgr::PlotTap::level_too_low:
            return ToastTips::getInstance().AddItem(
                fillText(level_too_low, vexa_table_land::get_data(id)->unlock_level));
        case TileMgr::PlotTap::unlock:
            return MessageHandler::getInstance().sendMsg(
                g_c_2_c_show_dialog{DialogId::UNLOCK_LAND, true, land});
    }
}

}  // namespace

PlotLocks::PlotLocks() {
    setZ(10000);
}

void PlotLocks::entered() {
    auto& tiles = TileMgr::getInstance();
    own(tiles.plotLocksChanged.listen([this] { show(); }));
    own(tiles.landUnlocked.listen([](Land) { ToastTips::getInstance().AddItem(getlang(land_opened)); }));
    show();
}

void PlotLocks::show() {
    removeChildren();
    const auto& tiles = TileMgr::getInstance();
    for (const auto& [land, tile, ready] : tiles.plotLocks()) {
        auto& lock = add<Lock>(ready ? "img/plotunlock" : "img/plotlock");
        lock.setPosition(tiles.TileToPix(tile));
        lock.onClick([land = land] { tap(land); });
    }
}
