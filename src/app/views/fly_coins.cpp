#include "app/views/fly_coins.h"

#include <algorithm>

#include "app/views/attention.h"
#include "app/views/ui_layers.h"
#include "app/views/uncounted.h"
#include "data/items.h"
#include "engine/action.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr int most_coins = 5, worth_of_a_coin = 20;
constexpr float piece_size = 24;

}  // namespace

double flyTo(const Node& counter, const std::string& picture, Point from, int pieces, LayerType layer) {
    constexpr double spreads = 0.25, flies = 0.55;
    Node* const sky = UILayers::getInstance().getLayer(layer);
    if (!sky || !counter.shown()) return 0;
    const Point there =
                    sky->toLocal(counter.toScreen({counter.size().height / 2, counter.size().height / 2})),
                here = sky->toLocal(from);
    for (int i = 0; i < pieces; ++i) {
        auto& piece = sky->add<Sprite>(picture);
        piece.setRoom({piece_size, piece_size});
        piece.setPosition(here);
        piece.setVisible(false);
        // They spread before they find their way.
        const Point burst{static_cast<float>(16 * (i - pieces / 2)), static_cast<float>(18 + 12 * (i % 2))};
        piece.run(sequence(wait(0.06 * i), show(), moveBy(spreads, burst).eased(Ease::sineOut),
                           moveTo(flies, there).eased(Ease::sineIn), removeNode()));
    }
    return spreads + flies;
}

void flyCoins(Point from, long long amount) {
    constexpr int purse = 231;
    const Node* const hud = UILayers::getInstance().getLayer(window_layer);
    const Node* const counter = hud ? hud->find(purse) : nullptr;
    // Whoever has opened something reads its name and its buttons.
    if (!counter || Attention::getInstance().doing() == Attention::Doing::chooses) return;
    const auto coins = std::clamp<long long>(amount / worth_of_a_coin, 1, most_coins);
    const double arrives =
        flyTo(*counter, "kit/icon_coin.png", from, static_cast<int>(coins), mainui_effect_layer);
    Uncounted::getInstance().add(money_item, amount, arrives);
}
