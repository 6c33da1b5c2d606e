/*
 * Keeps the two piles of gifts on the hud, boxes and packets, in step with what is waiting.
 * Changes in either store or of the hospital lead to show, which sets number, badge and visibility
 * of both piles. A box that arrives while the player can see it is first flown through the middle
 * of the screen, and the pile is counted again when it lands. presented_ marks that flight, so
 * there is one at a time. A packet has no flight; its patient may act it out instead.
 */
#include "ui/hud/gift_piles.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/events/gift_pile.h"
#include "app/life/on_show.h"
#include "app/people/live_hospital.h"
#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "app/views/heralds.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "net/server_messages.h"
#include "ui/events/gift_popups.h"

using engine::Label;
using engine::Point;
using engine::widget;

namespace {

constexpr int above_windows = 110;

// The number changes before the player's eyes.
void blink(engine::Node& number) {
    constexpr double step = 0.2;
    constexpr float pale = 178;
    number.setOpacity(0);
    // Three rounds of 0.4 seconds and a last fade in of 0.2 make 1.4 seconds. The number starts
    // unseen and ends fully seen.
    number.run(sequence(engine::repeat(3, sequence(engine::fadeTo(step, pale), engine::fadeOut(step))),
                        engine::fadeIn(step)),
               1);
}

void addRays(engine::Node& behind) {
    constexpr double turn = 12;
    auto& rays = behind.add<engine::Sprite>("effect/reward_glow.png");
    rays.setTint({255, 226, 140, 255});
    rays.setPosition({behind.size().width / 2, behind.size().height / 2});
    rays.setZ(-1);
    rays.run(engine::repeatForever(engine::rotateBy(turn, 360)));
}

}  // namespace

GiftPiles::GiftPiles(engine::Panel& hud) : hud_(hud) {
    widget<engine::Button>(hud, "boxes").onClick(showBox);
    widget<engine::Button>(hud, "packets").onClick(showRedPacket);
    listening_.push_back(TraitBoxes::getInstance().changed.listen([this] { show(); }));
    listening_.push_back(RedPackets::getInstance().changed.listen([this] { show(); }));
    listening_.push_back(
        TraitBoxes::getInstance().came.listen([this](const AffixBox& box) { present(box); }));
    listening_.push_back(
        RedPackets::getInstance().came.listen([this](const RedPacket& packet) { present(packet); }));
    // The piles are shown only in the player's own hospital, so moving to another one has to
    // refresh them too.
    listening_.push_back(app().hospital_changed.listen([this] { show(); }));
    listening_.push_back(ServerMessages::getInstance().listen("max_limit_resp", [](const Value&) {
        constexpr int too_many = 609807;
        toast(too_many);
    }));
}

void GiftPiles::show() {
    if (!hud_) return;
    showPile("boxes", TraitBoxes::getInstance().waiting().size());
    showPile("packets", RedPackets::getInstance().waiting().size());
    hud_->arrange();
}

void GiftPiles::showPile(const char* pile, std::size_t gifts) {
    constexpr std::size_t most_written = 99;
    engine::Node& button = *hud_->find(pile);
    auto& count = widget<Label>(button, "count");
    // From 99 on the text stays the same: going from 120 gifts to 121 still reads 99 and does not
    // blink.
    const std::string number = std::to_string(std::min(gifts, most_written));
    const bool is_shown = app().isMyCity && gifts > 0;
    // This compares with the old state, so it has to come before the button and the number are set
    // below. It blinks when the pile appears or when its number changes.
    if (is_shown && (!button.visible() || count.text() != number)) blink(count);
    button.setVisible(is_shown);
    Heralds::getInstance().show(Herald::patient_gift, *button.find("badge"), is_shown);
    count.setText(number);
}

// It flies in, rests in the middle of the screen, and joins the others.
void GiftPiles::present(const AffixBox& box) {
    constexpr int you_got = 609806;
    constexpr double rest = 1;
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    auto& attention = Attention::getInstance();
    const bool is_seen = hud_ && hud_->shown() && attention.mayBeCovered() && !attention.isTelling();
    // When the flight cannot be seen, something else is being told or another box is in the air,
    // the pile is just counted again.
    if (!layer || !is_seen || presented_) return show();
    const engine::Size screen = engine::stage().size();
    const Point middle{screen.width / 2, screen.height / 2};
    auto& air = layer->add<engine::Node>();
    air.setZ(above_windows);
    // With its corner as anchor and the size of the screen, positions inside this node are the
    // same as on the screen.
    air.setAnchor({0, 0});
    air.setSize(screen);
    presented_ = air;
    // A new level has its card where this is.
    attention.interrupt(air);

    auto& words =
        air.add<Label>(fillText(you_got, box.level),
                       engine::TextStyle{.size = 30, .color = {255, 255, 255, 255}, .outline = 3.5f});
    // The words start at the left edge and slide to the middle while the picture comes in from the
    // right.
    words.setPosition({0, middle.y - 130});
    words.setOpacity(0);
    words.run(engine::fadeIn(0.1));
    words.run(
        sequence(engine::moveTo(0.3, middle - Point{0, 130}), engine::wait(rest), engine::removeNode()));

    auto& picture = air.add<engine::Sprite>("affix/box.png");
    auto& level =
        picture.add<Label>(std::to_string(box.level),
                           engine::TextStyle{.size = 24, .color = {255, 255, 255, 255}, .outline = 3});
    level.setPosition({picture.size().width / 2, picture.size().height * 0.45f});
    picture.setPosition({screen.width + 100, middle.y});
    const engine::Node& place = *hud_->find("boxes");
    // The middle of the button on the screen, taken before the flight starts. If the hud moves
    // meanwhile, the box still goes to the old place.
    const Point pile = place.toScreen({place.size().width / 2, place.size().height / 2});
    // It arrives after 0.3 seconds, rests for one and flies to the pile in half a second, 1.8 in
    // all. Before the last part the picture's first child is taken away, so the order of the rays
    // and the level's label matters.
    picture.run(
        sequence(engine::wait(0.1), engine::moveTo(0.2, middle), engine::call([&picture] {
                     SoundManager::getInstance().playSound(SoundId::medal);
                     addRays(picture);
                 }),
                 engine::wait(rest), engine::call([&picture] { picture.children().front()->remove(); }),
                 together(engine::moveTo(0.5, pile), engine::scaleTo(0.5, 0.4f)), engine::call([this] {
                     // Takes words and picture along with it. The count follows, so the pile is
                     // brought up to date as the box lands.
                     presented_->remove();
                     show();
                 })));
}

void GiftPiles::present(const RedPacket& packet) {
    const auto& life = OnShow::getInstance();
    // The patient acts only if they have an id on show and the hospital shown is the player's own.
    // The pile is counted either way.
    if (const hospital::Id giver = life.idOf(packet.patient); giver && life.own())
        LiveHospital::getInstance().play(giver, hospital::Shown::gains_packet);
    show();
}
