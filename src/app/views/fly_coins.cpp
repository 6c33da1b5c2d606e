#include "app/views/fly_coins.h"

#include <algorithm>
#include <cmath>

#include "app/views/attention.h"
#include "app/views/ui_layers.h"
#include "app/views/uncounted.h"
#include "data/items.h"
#include "engine/action.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr int purse = 231, level_sign = 230;
constexpr int most_coins = 5, worth_of_a_coin = 20;
constexpr float coin_size = 24, star_size = 30;

// Null for whoever has opened something: they read its name and its buttons.
const Node* counterOnMap(int tag) {
    const Node* const hud = UILayers::getInstance().getLayer(window_layer);
    return hud && Attention::getInstance().doing() != Attention::Doing::chooses ? hud->find(tag) : nullptr;
}

}  // namespace

std::vector<double> flyTo(const Node& counter, const std::string& picture, Point from, int pieces, float size,
                          LayerType layer) {
    constexpr double sets_out = 0.1, bursts = 0.25, apart = 0.07, flies = 0.5;
    constexpr float lands = 24;
    Node* const sky = UILayers::getInstance().getLayer(layer);
    if (!sky || !counter.shown()) return {};
    const Point there =
                    sky->toLocal(counter.toScreen({counter.size().height / 2, counter.size().height / 2})),
                here = sky->toLocal(from);
    std::vector<double> arrivals;
    for (int i = 0; i < pieces; ++i) {
        auto& piece = sky->add<Sprite>(picture);
        piece.setRoom({size, size});
        const float full = piece.scaleX();
        piece.setPosition(here);
        piece.setScale(0.3f * full);
        piece.setVisible(false);
        // In a ring around what they come from, and none hides another.
        const float turn = 2.4f * static_cast<float>(i) + 1.6f,
                    far = size * (1.4f + 0.1f * static_cast<float>(i));
        const Point burst{far * std::cos(turn), far * std::sin(turn)}, way = there - here - burst;
        const double waits = apart * i;
        // They hang for a moment before they find their way, which is no straight one.
        piece.run(sequence(
            wait(sets_out), show(),
            together(moveBy(bursts, burst).eased(Ease::backOut), scaleTo(bursts, full).eased(Ease::backOut)),
            wait(waits),
            together(moveBy(flies, {way.x, 0}).eased(Ease::in, 2.2f),
                     moveBy(flies, {0, way.y}).eased(Ease::in, 1.5f),
                     scaleTo(flies, full * std::min(1.f, lands / size)).eased(Ease::in)),
            removeNode()));
        arrivals.push_back(sets_out + bursts + waits + flies);
    }
    return arrivals;
}

void flyCoins(Point from, long long amount) {
    const Node* const counter = counterOnMap(purse);
    if (!counter) return;
    const auto coins = std::clamp<long long>(amount / worth_of_a_coin, 1, most_coins);
    const auto arrivals =
        flyTo(*counter, "kit/icon_coin.png", from, static_cast<int>(coins), coin_size, mainui_effect_layer);
    if (!arrivals.empty()) Uncounted::getInstance().add(money_item, amount, arrivals.front());
}

void flyStar(Point from, long long experience) {
    const Node* const counter = counterOnMap(level_sign);
    if (!counter || !Attention::getInstance().seesHospital()) return;
    const auto arrivals = flyTo(*counter, "joy/star.png", from, 1, star_size, window_effect_layer);
    if (!arrivals.empty()) Uncounted::getInstance().add(experience_item, experience, arrivals.front());
}
