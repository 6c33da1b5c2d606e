#include "app/people/money_pop.h"

#include <algorithm>
#include <string>

#include "app/people/role.h"
#include "app/views/ui_layers.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr const char* plate = "money_pop";
constexpr const char* counter = "money";
constexpr int pop_z = 4, most_coins = 5;
constexpr float coin_size = 24;

// From a point of the screen to the counter, one after the other.
void flyCoins(Point from, int coins) {
    const auto& layers = UILayerInit::getInstance();
    Node* const hud = layers.GetUILayer(mainui_layer);
    Node* const layer = layers.GetUILayer(mainui_effect_layer);
    const Node* const goal = hud ? hud->find(counter) : nullptr;
    if (!goal || !layer || !goal->shown()) return;
    const Point there = layer->toLocal(goal->toScreen({0, goal->size().height / 2})),
                here = layer->toLocal(from);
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

}  // namespace

void playMoneyAction(Role& role, int amount) {
    if (amount <= 0) return;
    flyCoins(role.toScreen(role.top()), std::clamp(amount / 20, 1, most_coins));
    // One at a time: a second amount isn't shown.
    if (role.find(plate)) return;
    auto& pop = role.add<Node>();
    pop.setName(plate);
    pop.setPosition(role.top() + Point{0, 4});
    pop.setZ(pop_z);
    pop.setOpacityPassedOn(true);
    auto& label = pop.add<Label>("+" + std::to_string(amount),
                                 TextStyle{.size = 20, .color = {255, 210, 87, 255}, .outline = 2.5f});
    label.setPosition({0, 0});
    pop.run(sequence(moveBy(0.6, {0, 30}).eased(Ease::sineOut), wait(0.3), fadeOut(0.3), removeNode()));
    role.coverHead(1.2);
}
