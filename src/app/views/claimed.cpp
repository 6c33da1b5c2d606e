#include "app/views/claimed.h"

#include <algorithm>

#include "app/sound/sound_manager.h"
#include "app/views/confetti.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "engine/action.h"
#include "engine/afterimage.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/panel.h"

using namespace engine;

namespace {

// What a card shows, on the screen. The title of a window and the cross that closes it stand over its edge.
Rect pageOf(const Node& card) {
    constexpr float edge = 20, title = 42;
    const Rect all = onScreen(card);
    if (!card.find("ribbon")) return all;
    return {all.x + edge, all.y + edge, all.width - 2 * edge, all.height - edge - title};
}

}  // namespace

Node& stamp(Node& card, Point place) {
    constexpr double falls = 0.15, settles = 0.08;
    const float high = std::clamp(0.8f * std::min(card.size().width, card.size().height), 58.f, 130.f);
    auto& seal = card.add<Sprite>("joy/stamp.png");
    if (auto* const panel = dynamic_cast<Panel*>(&card)) panel->setSpot(seal, {.free = true});
    seal.setRoom({high, high});
    seal.setPosition(place);
    const float full = seal.scaleX();
    seal.setScale(2.6f * full);
    seal.setRotation(-26);
    seal.setOpacity(0);
    const auto lands = [&card, place, high] {
        auto& confetti = throwConfetti(card, place, {1.1f * high, 0.8f * high});
        if (auto* const panel = dynamic_cast<Panel*>(&card)) panel->setSpot(confetti, {.free = true});
        SoundManager::getInstance().playSound(SoundId::another_medal);
    };
    seal.run(sequence(together(scaleTo(falls, 0.92f * full).eased(Ease::in, 3),
                               rotateTo(falls, -12).eased(Ease::in), fadeIn(falls / 2)),
                      call(lands), scaleTo(settles, full)));
    SoundManager::getInstance().playSound(SoundId::room_moved);
    RewardAnimate::getInstance().comesFrom(card.toScreen(place));
    return seal;
}

void stampClaimed(Node& card) {
    Node* const sky = UILayers::getInstance().getLayer(window_effect_layer);
    if (!sky) return;
    const Rect page = pageOf(card);
    auto& place = sky->add<Node>();
    place.setAnchor({0, 0});
    place.setPosition(sky->toLocal({page.x, page.y}));
    place.setSize({page.width, page.height});
    place.setOpacityPassedOn(true);
    // It is drawn out of sight, and not across what lies beside it.
    auto& frame = place.add<Node>();
    frame.setAnchor({0, 0});
    frame.setSize(place.size());
    frame.setClipping(true);
    Node& sheet = Afterimage::keep(frame, page);
    Node& seal = stamp(place, {page.width / 2, page.height / 2});

    constexpr double stays = 0.7, goes = 0.22, makes_way = 0.08;
    constexpr int leaving = 1;
    const Point aside{-page.width, 0};
    sheet.run(sequence(wait(stays), moveBy(goes, aside).eased(Ease::in)));
    seal.run(sequence(wait(stays), together(moveBy(goes, aside).eased(Ease::in), fadeOut(goes))));
    place.run(sequence(wait(stays + goes), removeNode()), leaving);
    place.own(stage().touchBegan.listen(
        [&place](const Touch&) { place.run(sequence(fadeOut(makes_way), removeNode()), leaving); }));
}
