#include "app/things/money_pop.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "app/app.h"
#include "app/sound/sound_manager.h"
#include "app/things/belongings.h"
#include "app/views/attention.h"
#include "app/views/fly_coins.h"
#include "app/views/rising.h"
#include "data/perks.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr const char* plate = "money_pop";
constexpr int pop_z = 4;
constexpr float badge_height = 20;

constexpr struct {
    int rune;
    const char* picture;
} badges[] = {{perk::fees.booster, "item_buff/double_money.png"},
              {perk::fees.other_booster, "item_buff/half_more_money.png"}};

// More money rings higher: a fee of a hundred as it was recorded.
float brightnessOf(int amount) {
    return std::clamp(std::pow(static_cast<float>(amount) / 100, 0.08f), 0.9f, 1.25f);
}

}  // namespace

void popMoney(Node& node, Point top, int amount, bool is_fee) {
    // What is earned during a visit is somebody else's.
    if (amount <= 0 || !app().isMyCity) return;
    constexpr Point over_head{0, 24};
    const Point place = node.toScreen(top + over_head);
    flyCoins(place, amount);
    if (Attention::getInstance().seesHospital())
        SoundManager::getInstance().playInPassing(SoundId::fee, place, brightnessOf(amount));
    // One at a time: a second amount isn't shown.
    if (node.find(plate)) return;
    auto& pop = node.add<Node>();
    pop.setName(plate);
    pop.setPosition(top);
    pop.setZ(pop_z);
    auto& label = pop.add<Label>("+" + formatNumber(amount),
                                 TextStyle{.size = 20, .color = {255, 210, 87, 255}, .outline = 2.5f});
    label.setPosition({0, 0});
    for (const auto& [rune, picture] : badges) {
        if (!is_fee || !Belongings::getInstance().boosterOn(rune)) continue;
        auto& badge = pop.add<Sprite>(picture);
        badge.setAnchor({0, 0.5f});
        badge.setPosition({label.size().width / 2 + 2, 0});
        badge.setScale(badge_height / std::max(badge.size().height, 1.f));
    }
    const Size size = label.size();
    riseFromMap(pop, {-size.width / 2, -size.height / 2, size.width, size.height});
}
