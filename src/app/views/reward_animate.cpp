#include "app/views/reward_animate.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/records/opening.h"
#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "data/items.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

using namespace engine;

namespace {
constexpr Size room_for_icon{32, 32};
// More than a hand can hold, and more than a purse can.
constexpr long long fair_sum = 1000, great_sum = 10000;
// Above any window, between who plays and what they have.
constexpr float player = 190, purses = 500;
Point usualPlace() {
    constexpr float below_the_edge = 32;
    return {(player + stage().size().width - purses) / 2,
            ToastTips::getInstance().ceiling() - below_the_edge};
}

SoundId soundOf(int item, long long amount) {
    if (item != money_item || amount < fair_sum) return SoundId::reward;
    return amount < great_sum ? SoundId::purse : SoundId::till;
}
}  // namespace

void RewardAnimate::begin() {
    rewarded_ = ServerMessages::getInstance().listen(*this, {{"notice_rewarded", &RewardAnimate::receive}});
    touches_ = stage().touchBegan.listen([this](const Touch& touch) { comesFrom(touch.position); });
}

void RewardAnimate::comesFrom(Point place) {
    tapped_ = place;
    tapped_at_ = engine::clock().now();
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
    queue_.push_back({item, amount, std::string(name), origin()});
    playAndPop();
}

void RewardAnimate::takeNamed(const std::vector<std::pair<int, long long>>& rewards) {
    SoundId sound = SoundId::reward;
    for (const auto& [item, amount] : rewards) {
        if (amount <= 0 || iconOf(item).empty()) continue;
        if (item == money_item) sound = soundOf(item, amount);
        put_away(item, amount, origin());
    }
    SoundManager::getInstance().playSound(sound);
}

Point RewardAnimate::origin() const {
    constexpr double until_answered = 4;
    const bool was_tapped_for = engine::clock().now() - tapped_at_ < until_answered;
    return was_tapped_for ? tapped_ : usualPlace();
}

// All at once, however long the plates take to name them: so it is with the figures that they add to.
void RewardAnimate::putAway() {
    for (ItemReward& reward : queue_) {
        if (const auto from = std::exchange(reward.from, {})) put_away(reward.item, reward.amount, *from);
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

    Panel& plate = loadLayout(*layer, "ui/reward_plate.layout");
    plate.setOpacityPassedOn(true);
    plate_ = plate;
    Attention::getInstance().interrupt(plate);

    auto& badge = widget<Sprite>(plate, "badge");
    const Point middle{badge.size().width / 2, badge.size().height / 2};
    auto& icon = badge.add<Sprite>("img/" + iconOf(reward.item));
    icon.setRoom(room_for_icon);
    icon.setPosition(middle);
    auto& sparks = addLoop(badge, "gamble/gamble_listen", 1.0 / 12);
    sparks.setPosition(middle);
    auto& name = widget<Label>(plate, "name");
    constexpr float beside_name = 96;
    name.setWidestLine(stage().size().width - player - purses - beside_name);
    name.setText(reward.name);
    name.setVisible(!reward.name.empty());
    widget<Label>(plate, "amount").setText("+" + formatNumber(reward.amount));
    plate.arrange();

    plate.setPosition(usualPlace());
    plate.setScale(0.3f);
    plate.run(sequence(scaleTo(0.25, 1).eased(Ease::backOut), wait(0.7),
                       together(scaleTo(0.3, 0.5f), fadeOut(0.3)), call([this] {
                           plate_->remove();
                           playAndPop();
                       })));
}
