#include "app/views/fly_coins.h"

#include <algorithm>

#include "app/views/ui_layers.h"
#include "engine/action.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr const char* counter = "money";
constexpr int most_coins = 5, worth_of_a_coin = 20;
constexpr float coin_size = 24;

}  // namespace

void flyCoins(Point from, long long amount) {
    const auto& layers = UILayers::getInstance();
    Node* const hud = layers.getLayer(mainui_layer);
    Node* const layer = layers.getLayer(mainui_effect_layer);
    const Node* const goal = hud ? hud->find(counter) : nullptr;
    if (!goal || !layer || !goal->shown()) return;
    const Point there = layer->toLocal(goal->toScreen({0, goal->size().height / 2})),
                here = layer->toLocal(from);
    const int coins = static_cast<int>(std::clamp<long long>(amount / worth_of_a_coin, 1, most_coins));
    // One after the other.
    for (int i = 0; i < coins; ++i) {
        auto& coin = layer->add<Sprite>("kit/icon_coin.png");
        coin.setRoom({coin_size, coin_size});
        coin.setPosition(here);
        coin.setVisible(false);
        // They spread before they find their way.
        const Point burst{static_cast<float>(16 * (i - coins / 2)), static_cast<float>(18 + 12 * (i % 2))};
        coin.run(sequence(wait(0.06 * i), show(), moveBy(0.25, burst).eased(Ease::sineOut),
                          moveTo(0.55, there).eased(Ease::sineIn), removeNode()));
    }
}
