/*
 * Puts a picture of a claimed card into an upper layer, waits there for the server's answer, and
 * then stamps the picture and slides it away or drops it unstamped. stampClaimed nests a place, a
 * clipping frame and the kept sheet; all that follows works on these, so the card itself may
 * change or go meanwhile. A tap anywhere starts an action tagged `leaving`, after which the answer
 * no longer matters. stamp works on any node, and puts the point that rewards come from where it
 * falls.
 */
#include "app/views/claimed.h"

#include <algorithm>

#include "app/server_link.h"
#include "app/sound/sound_manager.h"
#include "app/views/confetti.h"
#include "app/views/refusals.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "engine/action.h"
#include "engine/afterimage.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/panel.h"

using namespace engine;

namespace {

// Tags the actions that end in removing a place. While one of them runs, an answer from the server
// is ignored.
constexpr int leaving = 1;

// What a card shows, on the screen. The title of a window and the cross that closes it stand over its edge.
Rect pageOf(const Node& card) {
    // A window of 400 by 300 with a ribbon gives a page of 360 by 238: 20 less on the left, on the
    // right and below, 42 less above.
    constexpr float edge = 20, title = 42;
    const Rect all = onScreen(card);
    if (!card.find("ribbon")) return all;
    return {all.x + edge, all.y + edge, all.width - 2 * edge, all.height - edge - title};
}

// The card as it was, but for the button that the player has tapped: that has done its part.
Node& keepClaimed(const Node& card, Node& frame, Rect page) {
    // The tapped thing is found by the point that rewards come from, so this has to happen before
    // stampClaimed moves that point.
    Node* const tapped = stage().touchable(RewardAnimate::getInstance().origin());
    auto* const button = dynamic_cast<Button*>(tapped);
    if (!tapped || (tapped != &card && !tapped->isBelow(card))) return Afterimage::keep(frame, page);
    const bool was_visible = tapped->visible();
    // The real card is changed just while its picture is taken, then put back: a button is shown
    // switched off, anything else is hidden.
    button ? button->setEnabled(false) : tapped->setVisible(false);
    Node& sheet = Afterimage::keep(frame, page);
    button ? button->setEnabled(true) : tapped->setVisible(was_visible);
    return sheet;
}

// Also while the server hasn't answered yet: that may take long.
void goWhenTapped(Node& place) {
    constexpr double makes_way = 0.08;
    place.own(stage().touchBegan.listen(
        [&place](const Touch&) { place.run(sequence(fadeOut(makes_way), removeNode()), leaving); }));
}

// Once one has seen the stamp.
void drawAway(Node& place, Node& sheet) {
    constexpr double stays = 0.7, goes = 0.22;
    const Point aside{-place.size().width, 0};
    // Runs right after stamp, so the parts are the frame and the seal. Confetti comes later, when
    // the seal lands, and goes with the place. The frame stays where it is and clips, so the sheet
    // vanishes at its left edge.
    for (Node* const part : place.children()) {
        if (part != sheet.parent())
            part->run(sequence(wait(stays), together(moveBy(goes, aside).eased(Ease::in), fadeOut(goes))));
    }
    sheet.run(sequence(wait(stays), moveBy(goes, aside).eased(Ease::in)));
    place.run(sequence(wait(stays + goes), removeNode()), leaving);
}

}  // namespace

Node& stamp(Node& card, Point place) {
    constexpr double falls = 0.15, settles = 0.08;
    // A card of 100 by 200 gets a seal 80 high; very small cards still get 58, large ones no more
    // than 130.
    const float high = std::clamp(0.8f * std::min(card.size().width, card.size().height), 58.f, 130.f);
    auto& seal = card.add<Sprite>("joy/stamp.png");
    if (auto* const panel = dynamic_cast<Panel*>(&card)) panel->setSpot(seal, {.free = true});
    seal.setRoom({high, high});
    seal.setPosition(place);
    // The scale at which the seal fits its room; the fall starts at 2.6 times this, dips to 0.92
    // and settles on it.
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

void stampClaimed(Node& card, std::function<bool()> is_paid) {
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
    Node& sheet = keepClaimed(card, frame, page);
    const Point middle{page.width / 2, page.height / 2};
    RewardAnimate::getInstance().comesFrom(place.toScreen(middle));
    goWhenTapped(place);

    // By then the manager has asked.
    if (!is_paid) {
        // Any refusal between this moment and the answer counts as one of this claim, so the
        // number has to be taken before the request goes out.
        is_paid = [refused_before = Refusals::getInstance().number()] {
            return Refusals::getInstance().number() == refused_before;
        };
    }
    place.once(0, [&place, &sheet, middle, is_paid = std::move(is_paid)] {
        ServerLink::getInstance().whenAnswered(
            [place = Handle<>(place), sheet = Handle<>(sheet), middle, is_paid] {
                // A tap may have removed the place long before the answer comes, hence the handles
                // instead of references.
                if (!place || !sheet || place->running(leaving)) return;
                if (!is_paid()) return place->remove();
                stamp(*place, middle);
                drawAway(*place, *sheet);
            });
    });
}
