/*
 * Shows the cards of three colours that something costs beside those held, and sells the missing
 * ones for gems. show() keeps the needs and fills a panel for each colour; a tap there runs buy(),
 * which sends the request named in the constructor, and the answer comes to received(). When a
 * held number changes, the owner's callback is run, and from there show() can be called again.
 */
#include "ui/windows/card_price.h"

#include <algorithm>
#include <utility>

#include "app/currency_report.h"
#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/views/ink.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/prices.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/server_messages.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int refused = 670022;

// In the order in which the tables have them.
struct CardColour {
    // Links three things: the panel in the layout, the "card" sent in the request and the "card"
    // in the answer.
    const char* letter;
    HospitalKey key;
};
constexpr std::array<CardColour, 3> colours = {
    {{"b", HospitalKey::blue_cards}, {"y", HospitalKey::yellow_cards}, {"p", HospitalKey::purple_cards}}};

struct Cards {
    int held, needed;
    // With 3 held and 5 needed 2 are missing; with 7 held it is 0, not -2.
    int missing() const { return std::max(0, needed - held); }
    // For the missing ones, in gems.
    long long price;
};

Cards cardsOf(const CardPrice::Need& need, std::size_t colour) {
    const auto held = HospitalInfo::getInstance().held(colours[colour].key);
    Cards cards{static_cast<int>(held), need.number, 0};
    // Set last, since it depends on missing(). Where there is no price, it is 0 gems.
    cards.price = gemsForCards(need.item, cards.missing()).value_or(0);
    return cards;
}

}  // namespace

CardPrice::CardPrice(Panel& window, std::string request, const std::function<void()>& changed)
    : window_(window), request_(std::move(request)) {
    listening_.push_back(ServerMessages::getInstance().listen(
        request_ + "_resp", [this](const Value& answer) { received(answer); }));
    for (const CardColour& colour : colours)
        listening_.push_back(
            HospitalInfo::getInstance().listen(colour.key, [changed](std::int64_t, int) { changed(); }));
    for (std::size_t colour = 0; colour < colours.size(); ++colour) {
        // The handlers keep this, so the object has to stay where it is while the buttons can be
        // tapped.
        widget<Button>(widget<Panel>(window, colours[colour].letter), "buy").onClick([this, colour] {
            buy(colour);
        });
    }
}

bool CardPrice::show(const Needs& needs) {
    needs_ = needs;
    bool enough = true;
    for (std::size_t colour = 0; colour < colours.size(); ++colour) {
        auto& card = widget<Panel>(window_, colours[colour].letter);
        const Cards cards = cardsOf(needs[colour], colour);
        const bool missing = cards.missing() > 0;
        enough = enough && !missing;

        auto& held = widget<Label>(card, "have");
        held.setText(std::to_string(cards.held));
        held.setColor(missing ? ink::lack : ink::plain);
        widget<Label>(card, "need").setText(std::to_string(cards.needed));
        auto& buy = widget<Button>(card, "buy");
        showPrice(buy, {.gems = cards.price});
        buy.setVisible(missing);
        buy.setEnabled(true);
        widget<engine::Sprite>(card, "enough").setVisible(!missing);
    }
    return enough;
}

void CardPrice::buy(std::size_t colour) {
    // Counted afresh, as the held number may have changed since show().
    const Cards cards = cardsOf(needs_[colour], colour);
    // The second tap is asked about last, so a tap that fails the other tests isn't counted as a
    // first one.
    if (!cards.missing() || !hasGems(cards.price) || !second_tap_.on(static_cast<int>(colour))) return;
    const char* const letter = colours[colour].letter;
    sendOnce(request_, {{"card", letter}, {"num", std::to_string(cards.missing())}});
}

void CardPrice::received(const Value& answer) {
    const std::string letter = answer["card"].text();
    // An answer without a known letter counts as a refusal, and no purchase is reported.
    const auto* const colour = std::ranges::find(colours, letter, &CardColour::letter);
    if (colour == colours.end()) {
        toast(refused);
    } else {
        reportCardsBought(colour->key, answer["num"].integer());
    }
}
