#include "ui/events/party_welcome.h"

#include <string>

#include "app/app.h"
#include "app/config/game_config.h"
#include "app/dataModel/hospital_info.h"
#include "app/events/seasons.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::widget;

namespace {

constexpr int from_level = 2;

// Whether this party hasn't greeted the player on this device.
bool isNew() {
    constexpr int seconds_a_day = 86400;
    const std::string key = app().player_id + "_party";
    const std::string last_day = std::to_string(
        (app().server_time + Seasons::getInstance().secondsLeft(Season::party)) / seconds_a_day);
    if (engine::store().text(key) == last_day) return false;
    engine::store().setText(key, last_day);
    engine::store().flush();
    return true;
}

}  // namespace

void PartyWelcome::init() {
    seasons_ = Seasons::getInstance().changed.listen([this] { wait(); });
    wait();
}

void PartyWelcome::wait() {
    if (!Seasons::getInstance().runs(Season::party)) return waiting_.end();
    waiting_ = engine::scheduler().every(1, [this] {
        if (!app().isMyCity || !DialogManager::getInstance().isFree() ||
            HospitalInfo::getInstance().GetLevel() < from_level)
            return;
        waiting_.end();
        if (isNew()) show();
    });
}

void PartyWelcome::show() {
    constexpr float darkness = 177;
    engine::Node* const layer = UILayerInit::getInstance().GetUILayer(window_layer);
    if (!layer) return;
    if (popup_) popup_->remove();
    engine::Panel& card = addPopup(*layer, "ui/ui/4th_1_ui.json", 1, darkness);
    engine::Node& veil = *card.parent();
    popup_ = veil;
    widget<Button>(card, "shop").onClick([&veil] {
        openWindow(DialogId::PARTH4TH);
        veil.remove();
    });
}
