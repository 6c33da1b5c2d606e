#include "app/views/second_tap.h"

#include "app/agreement.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/registration.h"
#include "engine/stage.h"
#include "framework/session.h"

namespace {
constexpr int tap_again = 502615;
// Nobody has read the question sooner after the last tap, and later it isn't on the screen any more.
constexpr double read_after = 0.49, forgotten_after = 5;

// Whose is on the screen. A finger on anything but what was tapped takes it away.
struct TapQuestion : SessionModule<TapQuestion> {
    const SecondTap* asker = nullptr;
    Price price;
    engine::Handle<> tapped;
    double touched = 0;
    engine::Registration touches = engine::stage().touchBegan.listen([this](const engine::Touch& touch) {
        touched = engine::clock().now();
        engine::Node* const node = engine::stage().touchable(touch.position);
        if (tapped && tapped.get() != node) asker = nullptr;
        tapped = node ? engine::Handle<>(*node) : engine::Handle<>();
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
    const bool is_asked = tapped_ == thing && question.asker == this && since < forgotten_after && !is_dearer;
    if (is_asked && since >= read_after) {
        tapped_.reset();
        ToastTips::getInstance().cleanNow();
        return true;
    }
    asked_ = now;
    tapped_ = thing;
    question.asker = this;
    question.price = price;
    ToastTips::getInstance().addAboveTap(getlang(tap_again));
    return false;
}
