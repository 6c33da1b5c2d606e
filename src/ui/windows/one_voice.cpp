#include "ui/windows/one_voice.h"

#include <algorithm>

#include "app/app.h"
#include "app/application.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/placing/hand.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "ui/windows/dialog_manager.h"

namespace {

constexpr double look_every = 0.1, apart = 1, asks_within = 1.2;

// Who was hired, or picked up, and is to be placed.
bool isSomebodyInHand() {
    const hospital::Hospital* const own = OnShow::getInstance().own();
    const engine::Node* const map = MapMgr::getInstance().getMap();
    if (!own || !map) return false;
    const engine::Size screen = engine::stage().size();
    for (const hospital::Person& person : own->people) {
        if (person.doing != hospital::Doing::in_hand) continue;
        const engine::Point at = map->toScreen(TileMgr::getInstance().tileToPixel(person.walker.tile));
        if (engine::Rect{0, 0, screen.width, screen.height}.contains(at)) return true;
    }
    return false;
}

}  // namespace

OneVoice::OneVoice() {
    looking_ = engine::scheduler().every(look_every, [this] {
        if (words_) words_->setVisible(isPlayerFree() && !interruption_);
        if (words_ || interruption_) ended_ = engine::clock().now();
    });
    answering_ = Services::registerInterface<interfaces::Attention>(*this);
}

bool OneVoice::seesHospital() const {
    return DialogManager::getInstance().isFree();
}

bool OneVoice::isPlayerFree() {
    return app().inMainScene && app().isMyCity && !app().isModify && DialogManager::getInstance().isFree() &&
           !application().notices.isShowIng() && Hand::getInstance().isEmpty() && !isSomebodyInHand();
}

bool OneVoice::mayBegin(Voice voice) {
    const double now = engine::clock().now();
    asked_[voice] = now;
    if (words_ || interruption_ || now - ended_ < apart || !isPlayerFree()) return false;
    return std::ranges::none_of(
        asked_, [&](const auto& other) { return other.first < voice && now - other.second < asks_within; });
}

void OneVoice::begin(engine::Node& words) {
    words_ = words;
}
