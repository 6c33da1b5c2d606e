/*
 * Fetches a present from the server, puts it on a popup and claims it when the player leaves the
 * popup. begin() sends the request, onWelcome() passes the offer to Greetings, and onOpen() builds
 * the card once Greetings runs the callback. take() answers both buttons, and onClaim() shows what
 * the server has granted.
 */
#include "ui/mail/welcome_back.h"

#include <string>

#include "app/config/grade.h"
#include "app/server_link.h"
#include "app/views/greetings.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "data/items.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/server_messages.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

// The values of "tp" that onOpen() knows; with any other it opens no card.
constexpr int gems = 1, equipment = 2;
constexpr float darkness = 180;

}  // namespace

void WelcomeBack::begin() {
    // The handlers are in place before the request leaves, so no answer is missed.
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"response_baits", &WelcomeBack::onWelcome}, {"response_claim", &WelcomeBack::onClaim}});
    ServerLink::getInstance().send("get_baits");
}

void WelcomeBack::onWelcome(const Value& offer) {
    if (!offer["item"].exists() || !offer["num"].exists() || !offer["tp"].exists()) return;
    // The three numbers are copied into the callback, so it doesn't depend on the message still
    // being there when it runs.
    Greetings::getInstance().add(Greeting::welcome_back,
                                 [this, item = offer["item"].whole(), count = offer["num"].whole(),
                                  kind = offer["tp"].whole()] { onOpen(item, count, kind); });
}

void WelcomeBack::onOpen(int item, int count, int kind) {
    engine::Node* const layer = UILayers::getInstance().getLayer(loading_layer);
    const auto* const piece = kind == equipment ? GearRow::get(item) : nullptr;
    // A piece of equipment without a table row has neither name nor quality to show, so it opens
    // no card.
    if (!layer || card_ || !(kind == gems || piece)) return;
    engine::Panel& card = addPopup(*layer, "ui/recall.layout", 0, darkness);
    card_ = card;
    widget<engine::Sprite>(card, "icon")
        .setImage(piece ? "img/equip_" + std::to_string(item) + ".png" : "img/bag_gem.png");
    // Gems show their count, so 50 reads "x50"; equipment shows its name instead, and its count
    // appears nowhere.
    widget<Label>(card, "reward").setText(piece ? gradedName(*piece) : "x" + std::to_string(count));
    for (const char* const way : {"close", "take"}) widget<Button>(card, way).onClick([this] { take(); });
    card.arrange();
}

void WelcomeBack::take() {
    if (card_) card_->parent()->remove();
    ServerLink::getInstance().send("claim_baits");
}

void WelcomeBack::onClaim(const Value& granted) {
    // The reward comes from the server's answer, not from the offer; without both fields nothing
    // is played.
    if (granted["item"].exists() && granted["num"].exists())
        RewardAnimate::getInstance().showReward(granted["item"].whole(), granted["num"].integer());
}
