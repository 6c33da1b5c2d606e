/*
 * Greets the player while the party season runs. init() lets wait() start afresh on each change of
 * the seasons; wait() looks once a second until the hospital has reached level 2, then hands
 * Greetings a greeting that notes this party in the device's store and calls show().
 */
#include "ui/events/party_welcome.h"

#include <string>

#include "app/app.h"
#include "app/config/game_config.h"
#include "app/dataModel/hospital_info.h"
#include "app/events/seasons.h"
#include "app/views/greetings.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::widget;

namespace {

constexpr int from_level = 2;

// By its last day: each party greets the player once on a device.
std::string thisParty() {
    constexpr int seconds_a_day = 86400;
    // Time now and time left add up to the same end however late this is asked: day 1000 with 3
    // days left gives 1003, and so does day 1001 with 2.
    return std::to_string((app().server_time + Seasons::getInstance().secondsLeft(Season::party)) /
                          seconds_a_day);
}
std::string key() {
    return app().player_id + "_party";
}

}  // namespace

void PartyWelcome::init() {
    seasons_ = Seasons::getInstance().changed.listen([this] { wait(); });
    wait();
}

void PartyWelcome::wait() {
    // A greeting from before the change may still wait, for a season that is over.
    Greetings::getInstance().drop(Greeting::season);
    if (!Seasons::getInstance().runs(Season::party)) return waiting_.end();
    waiting_ = engine::scheduler().every(1, [this] {
        if (HospitalInfo::getInstance().GetLevel() < from_level) return;
        waiting_.end();
        if (engine::store().text(key()) == thisParty()) return;
        Greetings::getInstance().add(Greeting::season, [this] {
            // Noted as it is shown and not as it is added, so a greeting dropped before its turn
            // can come again.
            engine::store().setText(key(), thisParty());
            engine::store().flush();
            show();
        });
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
