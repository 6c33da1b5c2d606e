#include "app/people/urgent_sign.h"

#include <algorithm>
#include <utility>

#include "engine/action.h"
#include "engine/engine.h"

using namespace engine;

namespace {

constexpr double pop_seconds = 0.25, rests = 2.25;
constexpr int popping = 1;
// Those that still call lie before the others, the nearer ones in front.
constexpr int done_z = 0, farthest_z = 10000;

}  // namespace

UrgentSign::UrgentSign(const std::string& picture, float height, std::function<bool()> tapped)
    : Sprite(picture), tapped_(std::move(tapped)), scale_(height / std::max(size().height, 1.f)) {
    setTouchEnabled(true);
    setSwallowsTouches(false);
    setScale(scale_ / 3);
    run(scaleTo(pop_seconds, scale_).eased(Ease::backOut), popping);
}

void UrgentSign::stand(Point place) {
    setPosition(place);
    // A clock isn't hidden by the larger sign against a cloud.
    if (!done_) setZ(farthest_z - static_cast<int>(place.y + 2 * scale_ * size().height));
}

void UrgentSign::end() {
    if (!done_) remove();
}

bool UrgentSign::touched(const Touch& touch) {
    if (done_) return true;
    // The finger sees that it has hit.
    stop(popping);
    setScale(touch.ended() || touch.cancelled() ? scale_ : 1.1f * scale_);
    if (!touch.ended() || !touch.tap) return true;
    done_ = true;
    engine::engine().pressed();
    if (!tapped_()) return !std::exchange(done_, false);
    setOpacity(0);
    setZ(done_z);
    run(sequence(wait(rests), removeNode()));
    return true;
}
