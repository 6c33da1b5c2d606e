/*
 * Decides who may speak to the player, and when. A voice asks mayBegin and, if allowed, hands its
 * words to begin; a look every 0.1 seconds hides them while the player is busy or an interruption
 * lasts, and notes when the last words were there.
 */
#include "ui/windows/one_voice.h"

#include <algorithm>

#include "app/app.h"
#include "app/application.h"
#include "app/placing/buttons_around.h"
#include "app/placing/hand.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "ui/windows/dialog_manager.h"

namespace {

constexpr double look_every = 0.1, apart = 1, asks_within = 1.2;

}  // namespace

OneVoice::OneVoice() {
    looking_ = engine::scheduler().every(look_every, [this] {
        const bool seen = isPlayerFree() && !interruption_;
        if (words_) words_->setVisible(seen);
        // Moved on as long as anything is being said, so the pause of one second starts when the
        // words are gone.
        if (words_ || interruption_) ended_ = engine::clock().now();
    });
    answering_ = Services::registerInterface<interfaces::Attention>(*this);
}

bool OneVoice::seesHospital() const {
    return DialogManager::getInstance().isFree();
}

bool OneVoice::isPlayerFree() {
    return app().inMainScene && app().isMyCity && !app().isModify && DialogManager::getInstance().isFree() &&
           !application().notices.isShowIng() && Hand::getInstance().isEmpty() &&
           !Hand::getInstance().isSomebodyWaiting();
}

bool OneVoice::mayBegin(Voice voice) {
    const double now = engine::clock().now();
    // Noted before any refusal: an important voice that has to wait still holds back the lesser
    // ones.
    asked_[voice] = now;
    // Open buttons around a room would make way for them, under the finger.
    if (words_ || interruption_ || now - ended_ < apart || !isPlayerFree() || areButtonsOpen()) return false;
    // If goal asked 0.8 seconds ago, pass must wait; after 1.2 seconds of silence goal no longer
    // counts.
    return std::ranges::none_of(
        asked_, [&](const auto& other) { return other.first < voice && now - other.second < asks_within; });
}

void OneVoice::begin(engine::Node& words) {
    words_ = words;
}

void OneVoice::interrupt(engine::Node& words) {
    interruption_ = words;
}
