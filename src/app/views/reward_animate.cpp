#include "app/views/reward_animate.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/records/opening.h"
#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "app/views/ui_layers.h"
#include "data/items.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

using namespace engine;

namespace {
// So low that it leaves a window its buttons.
constexpr float above_the_edge = 44, full_size = 0.75f, beside_the_plate = 8;
constexpr Size room_for_icon{60, 60};
// More than a hand can hold, and more than a purse can.
constexpr long long fair_sum = 1000, great_sum = 10000;
SoundId soundOf(int item, long long amount) {
    if (item != money_item || amount < fair_sum) return SoundId::reward;
    return amount < great_sum ? SoundId::purse : SoundId::till;
}
}  // namespace

void RewardAnimate::begin() {
    rewarded_ = ServerMessages::getInstance().listen(*this, {{"notice_rewarded", &RewardAnimate::receive}});
    touches_ = stage().touchBegan.listen([this](const Touch& touch) {
        tapped_ = touch.position;
        tapped_at_ = engine::clock().now();
    });
}

void RewardAnimate::receive(const Value& message) {
    for (const auto& [item, amount] : unserialize(message["rewarded"])) {
        showReward(item.whole(), amount.integer());
    }
    // The connection may be lost while the hospital loads, before their turn.
    if (!queue_.empty() && !queue_.back().seen) queue_.back().seen = ServerMessages::getInstance().whenSeen();
}

void RewardAnimate::showReward(int item, long long amount, std::string_view name) {
    if (amount <= 0 || iconOf(item).empty()) return;
    constexpr double until_answered = 4;
    const bool was_tapped_for = engine::clock().now() - tapped_at_ < until_answered;
    queue_.push_back({item, amount, std::string(name),
                      was_tapped_for ? tapped_ : Point{stage().size().width / 2, above_the_edge}});
    playAndPop();
}

// All at once, however long the plates take to name them: so it is with the figures that they add to.
void RewardAnimate::putAway() {
    for (ItemReward& reward : queue_) {
        if (const auto from = std::exchange(reward.from, {})) put_away(reward.item, *from);
    }
}

void RewardAnimate::playAndPop() {
    Node* layer = UILayers::getInstance().getLayer(tips_layer);
    if (!layer || app().record<Opening>().goes_on) return;
    putAway();
    if (plate_ || queue_.empty()) return;
    const ItemReward reward = queue_.front();
    queue_.pop_front();
    if (reward.seen) reward.seen();
    SoundManager::getInstance().playSound(soundOf(reward.item, reward.amount));

    auto& plate = layer->add<Sprite>("ads/receive_tips.png");
    const Point middle{plate.size().width / 2, plate.size().height / 2};
    plate.setOpacityPassedOn(true);
    plate_ = plate;
    Attention::getInstance().interrupt(plate);

    auto& icon = plate.add<Sprite>("img/" + iconOf(reward.item));
    icon.setRoom(room_for_icon);
    icon.setPosition(middle);
    spriteFrames().load("gamble/gamble_listen.plist");
    auto& sparks = plate.add<Sprite>("#gamble_listen_0001");
    sparks.setPosition(middle);
    sparks.run(repeatForever(animate(framesOf("gamble_listen_%04d", 1.0 / 12))));
    auto& amount = plate.add<Label>("+" + formatNumber(reward.amount),
                                    TextStyle{.font = "fnt/white_numbers.fnt", .size = numbersSize});
    amount.setAnchor({0, 0.5f});
    amount.setPosition({plate.size().width + beside_the_plate, middle.y});

    float width = amount.size().width;
    if (!reward.name.empty()) {
        constexpr float line = 18;
        amount.setPosition(amount.position() - Point{0, line});
        auto& name =
            plate.add<Label>(reward.name, TextStyle{.size = 26, .color = {255, 255, 255}, .outline = 3});
        name.setAnchor({0, 0.5f});
        name.setPosition({amount.position().x, middle.y + line});
        width = std::max(width, name.size().width);
    }

    // Both stand in the middle, one beside the other.
    const float to_the_left = (beside_the_plate + width) / 2 * full_size;
    plate.setPosition({stage().size().width / 2 - to_the_left, above_the_edge});
    plate.setScale(0.3f);
    plate.run(sequence(scaleTo(0.25, full_size).eased(Ease::backOut), wait(0.7),
                       together(moveTo(0.3, {plate.position().x, 0}), scaleTo(0.3, 0.5f), fadeOut(0.3)),
                       call([this] {
                           std::exchange(plate_, {})->remove();
                           playAndPop();
                       })));
}
