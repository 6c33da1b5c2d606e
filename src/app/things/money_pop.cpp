/*
 * Celebrates income on the map: coins fly off, a sound rings and a label with the amount appears.
 * Both entry points share the writing and the ringing. popMoney lets the label rise from a point
 * on the map and shows one at a time, while payHandful sets a larger one on a heart. Neither does
 * anything for an amount below 1 or during a visit.
 */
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
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr const char* plate = "money_pop";
constexpr int pop_z = 4;

constexpr struct {
    int rune;
    const char* picture;
} badges[] = {{perk::fees.booster, "item_buff/double_money.png"},
              {perk::fees.other_booster, "item_buff/half_more_money.png"}};

// More money rings higher: a fee of a hundred as it was recorded.
float brightnessOf(int amount) {
    // The small exponent flattens the curve: 100 gives 1, 1000 about 1.2. Below about 27 the floor
    // of 0.9 holds, above about 1630 the ceiling of 1.25.
    return std::clamp(std::pow(static_cast<float>(amount) / 100, 0.08f), 0.9f, 1.25f);
}

// Gives its size, without the badge.
Size write(Node& place, int amount, float size, bool is_fee) {
    auto& label =
        place.add<Label>("+" + formatNumber(amount),
                         TextStyle{.size = size, .color = {255, 210, 87, 255}, .outline = size / 8});
    label.setPosition({0, 0});
    for (const auto& [rune, picture] : badges) {
        if (!is_fee || !Belongings::getInstance().boosterOn(rune)) continue;
        auto& badge = place.add<Sprite>(picture);
        badge.setAnchor({0, 0.5f});
        // The label is centred on the node, so half its width plus 2 lies just past its right
        // edge.
        badge.setPosition({label.size().width / 2 + 2, 0});
        // Brings the badge to the height of the letters. The floor of 1 prevents a division by
        // zero for a picture without height.
        badge.setScale(size / std::max(badge.size().height, 1.f));
    }
    return label.size();
}

void ring(Point place, int amount) {
    if (Attention::getInstance().seesHospital())
        SoundManager::getInstance().playInPassing(SoundId::fee, place, brightnessOf(amount));
}

}  // namespace

void popMoney(Node& node, Point top, int amount, bool is_fee) {
    // What is earned during a visit is somebody else's.
    if (amount <= 0 || !app().isMyCity) return;
    constexpr Point over_head{0, 24};
    constexpr float letters = 20;
    const Point place = node.toScreen(top + over_head);
    // Coins and sound come before the check for a label, so an amount that gets no label is still
    // seen and heard.
    flyCoins(place, amount);
    ring(place, amount);
    // One at a time: a second amount isn't shown.
    if (node.find(plate)) return;
    auto& pop = node.add<Node>();
    pop.setName(plate);
    pop.setPosition(top);
    pop.setZ(pop_z);
    const Size size = write(pop, amount, letters, is_fee);
    riseFromMap(pop, {-size.width / 2, -size.height / 2, size.width, size.height});
}

void payHandful(Node& heart, int amount) {
    constexpr float letters = 30, above_words = 24;
    if (amount <= 0 || !app().isMyCity) return;
    const Point place = heart.toScreen({0, above_words});
    flyCoins(place, amount, Handful::large);
    ring(place, amount);
    auto& words = heart.add<Node>();
    words.setOpacityPassedOn(true);
    write(words, amount, letters, true);
    // Shrunk only after writing, so label and badge are laid out at full size. backOut then swings
    // a little past 1 before it settles.
    words.setScale(0.4f);
    words.run(scaleTo(0.15, 1).eased(Ease::backOut));
}
