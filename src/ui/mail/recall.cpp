/*
 * Asks the server for a present, shows it on a card and claims it. init() starts the exchange; the
 * answer goes through response_baits(), which hands Greetings a callback that runs onOpen().
 * Either button of the card leads to take(), which sends the claim, and response_claim() plays the
 * reward the server has granted. card_ ties these steps together: while it holds a card, no second
 * one opens.
 */
#include "ui/mail/recall.h"

#include <string>
#include <utility>

#include "app/config/grade.h"
#include "app/net_sock.h"
#include "app/views/greetings.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "data/items.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/protoagent.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

constexpr int gems = 1, equipment = 2;
constexpr float darkness = 180;

}  // namespace

void recall::init() {
    // Listening comes before the request, so the answer can't arrive unheard.
    listening_ = protoagent::getInstance().listen(
        *this, {{"response_baits", &recall::response_baits}, {"response_claim", &recall::response_claim}});
    net_sock::getInstance().send("get_baits");
}

void recall::response_baits(const Value& offer) {
    // An offer that lacks any of the three fields is dropped without a card.
    if (!offer["item"].exists() || !offer["num"].exists() || !offer["tp"].exists()) return;
    Greetings::getInstance().add(Greeting::welcome_back,
                                 [this, item = offer["item"].whole(), count = offer["num"].whole(),
                                  kind = offer["tp"].whole()] { onOpen(item, count, kind); });
}

void recall::onOpen(int item, int count, int kind) {
    engine::Node* const layer = UILayerInit::getInstance().GetUILayer(loading_layer);
    const auto* const piece = kind == equipment ? vexa_table_equip::get_data(item) : nullptr;
    // Kind 2 needs a row in the equipment table, kind 1 opens with any item, and a kind of 3 opens
    // nothing.
    if (!layer || card_ || !(kind == gems || piece)) return;
    engine::Panel& card = addPopup(*layer, "ui/recall.layout", 0, darkness);
    card_ = card;
    widget<engine::Sprite>(card, "icon")
        .setImage(piece ? "img/equip_" + std::to_string(item) + ".png" : "img/bag_gem.png");
    widget<Label>(card, "reward").setText(piece ? gradedName(*piece) : "x" + std::to_string(count));
    for (const char* const way : {"close", "take"}) widget<Button>(card, way).onClick([this] { take(); });
    card.arrange();
}

void recall::take() {
    // card_ is emptied before the popup goes, so a later onOpen() isn't held back by it.
    if (auto* const card = std::exchange(card_, {}).get()) card->parent()->remove();
    net_sock::getInstance().send("claim_baits");
}

void recall::response_claim(const Value& granted) {
    if (granted["item"].exists() && granted["num"].exists())
        RewardAnimate::getInstance().play_reward_ani(granted["item"].whole(), granted["num"].integer());
}
