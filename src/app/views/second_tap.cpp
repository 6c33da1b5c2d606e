#include "app/views/second_tap.h"

#include <algorithm>

#include "app/agreement.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/registration.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "framework/session.h"

namespace {
constexpr int tap_again = 502615;
// Nobody has read the question sooner after the last tap.
constexpr double read_after = 0.49, a_frame = 0.3;

// Whose is on the screen. It stays there until it is answered, or a finger on anything else takes it away.
struct TapQuestion : SessionModule<TapQuestion> {
    const SecondTap* asker = nullptr;
    Price price;
    engine::Handle<> tapped;
    double touched = 0, shown = 0;
    bool has_words = false;
    engine::Registration touches = engine::stage().touchBegan.listen([this](const engine::Touch& touch) {
        touched = engine::clock().now();
        engine::Node* const node = engine::stage().touchable(touch.position);
        if (tapped && tapped.get() != node) asker = nullptr;
        tapped = node ? engine::Handle<>(*node) : engine::Handle<>();
    });
    engine::Registration looking = engine::scheduler().everyFrame([this](double) {
        if (asker && ToastTips::getInstance().isAsking()) shown = engine::clock().now();
    });
};
}  // namespace

bool SecondTap::on(int thing) {
    auto& question = TapQuestion::getInstance();
    const double now = engine::clock().now();
    // However long the finger stays down.
    const double since = (question.touched > asked_ ? question.touched : now) - asked_;
    // What has become dearer meanwhile takes two taps again.
    const Price price = agreedPrice();
    const bool is_dearer = price.money > question.price.money || price.gems > question.price.gems;
    const bool is_shown =
        !question.has_words || question.touched - std::max(question.shown, asked_) < a_frame;
    const bool is_asked = tapped_ == thing && question.asker == this && is_shown && !is_dearer;
    if (is_asked && since >= read_after) {
        tapped_.reset();
        ToastTips::getInstance().cleanNow();
        return true;
    }
    asked_ = now;
    tapped_ = thing;
    question.asker = this;
    question.price = price;
    ToastTips::getInstance().askOnTapped(getlang(tap_again));
    question.has_words = ToastTips::getInstance().isAsking();
    return false;
}
