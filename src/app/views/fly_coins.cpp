/*
 * Lets sprites fly from a point of the screen to a counter, and tells Uncounted what amount is on
 * its way and when it lands. flyCoins and flyStar find their counter on the map, leave the flight
 * to flyTo, and pass on the time of the first arrival. Where no counter can be seen nothing flies,
 * and Uncounted isn't told of anything.
 */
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
constexpr int worth_of_a_coin = 20;
constexpr float star_size = 30;

// Null for whoever has opened something: they read its name and its buttons.
const Node* counterOnMap(int tag) {
    const Node* const hud = UILayers::getInstance().getLayer(window_layer);
    return hud && Attention::getInstance().doing() != Attention::Doing::chooses ? hud->find(tag) : nullptr;
}

}  // namespace

std::vector<double> flyTo(const Node& counter, const std::string& picture, Point from, int pieces, float size,
                          LayerType layer) {
    constexpr double apart = 0.05, springs = 0.16, flies = 0.46;
    constexpr float lands = 24;
    Node* const sky = UILayers::getInstance().getLayer(layer);
    // An empty result means that nothing has taken off; the callers below rely on this.
    if (!sky || !counter.shown()) return {};
    // Half the counter's height is used for both directions: one of 120 by 30 is hit at (15, 15),
    // near its start and not in its middle.
    const Point there =
                    sky->toLocal(counter.toScreen({counter.size().height / 2, counter.size().height / 2})),
                here = sky->toLocal(from);
    std::vector<double> arrivals;
    for (int i = 0; i < pieces; ++i) {
        auto& piece = sky->add<Sprite>(picture);
        piece.setRoom({size, size});
        const float full = piece.scaleX();
        piece.setPosition(here);
        piece.setScale(0.5f * full);
        piece.setVisible(i == 0);
        // Each springs up another way, and none hides another, or what is written below.
        const float turn = 2.4f * static_cast<float>(i) + 1.6f, far = 1.6f * size;
        // The absolute value sends every piece upwards: the first almost straight up, the second
        // up and to the left.
        const Point aside{far * std::cos(turn), far * std::abs(std::sin(turn))}, way = there - here;
        const double waits = apart * i;
        // The leap aside is taken back during the rest of the flight, so the other two moves alone
        // decide where a piece lands. These are eased differently along each axis, which bends the
        // path.
        piece.run(sequence(
            wait(waits), show(),
            together(sequence(moveBy(springs, aside).eased(Ease::sineOut),
                              moveBy(flies - springs, aside * -1).eased(Ease::sineInOut)),
                     moveBy(flies, {way.x, 0}).eased(Ease::in, 2.2f),
                     moveBy(flies, {0, way.y}).eased(Ease::in, 1.5f),
                     sequence(scaleTo(springs, full).eased(Ease::backOut),
                              scaleTo(flies - springs, full * std::min(1.f, lands / size)).eased(Ease::in))),
            removeNode()));
        // Three pieces arrive after 0.46, 0.51 and 0.56 seconds.
        arrivals.push_back(waits + flies);
    }
    return arrivals;
}

void flyCoins(Point from, long long amount, Handful handful) {
    const Node* const counter = counterOnMap(purse);
    if (!counter) return;
    const bool is_large = handful == Handful::large;
    // One coin for each 20, within limits: 5 still gives one small coin, 60 gives three, and 1000
    // gives five small or eight large ones.
    const auto coins = std::clamp<long long>(amount / worth_of_a_coin, is_large ? 3 : 1, is_large ? 8 : 5);
    const auto arrivals = flyTo(*counter, "kit/icon_coin.png", from, static_cast<int>(coins),
                                is_large ? 36 : 24, mainui_effect_layer);
    // The whole amount goes with the first coin's arrival; it isn't divided among the coins.
    if (!arrivals.empty()) Uncounted::getInstance().add(money_item, amount, arrivals.front());
}

void flyStar(Point from, long long experience) {
    const Node* const counter = counterOnMap(level_sign);
    if (!counter || !Attention::getInstance().seesHospital()) return;
    const auto arrivals = flyTo(*counter, "joy/star.png", from, 1, star_size, window_effect_layer);
    if (!arrivals.empty()) Uncounted::getInstance().add(experience_item, experience, arrivals.front());
}
