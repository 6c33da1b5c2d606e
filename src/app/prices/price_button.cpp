/*
 * Puts a price on a button and keeps it true while the player's purse changes. showPrice() chooses
 * currency, amount and look, and leaves a named child on the button that owns two listeners: one
 * draws again when the price comes into or out of reach, the other notes the agreed price on a
 * tap. That child is removed before anything new is shown, so a button has one watch at most.
 */
#include "app/prices/price_button.h"

#include <algorithm>
#include <string>

#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/views/ink.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"

using engine::Color;
using engine::Label;
using engine::widget;

namespace {

constexpr Ink white("number");
constexpr Color none{0, 0, 0, 0};
constexpr float rim_width = 2, beside_words = 36;
constexpr const char* purse = "purse";

struct Look {
    const char* plate;
    Ink words, price;
    Color rim;
};
constexpr Look coins{"kit/button_green.png", white, white, {55, 112, 63, 255}};
constexpr Look gems{"kit/button_blue.png", white, white, {47, 98, 131, 255}};
constexpr Look unhurried{"kit/button_white.png", ink::plain, ink::plain, none};
constexpr Look too_dear{"kit/button_white.png", ink::plain, ink::too_dear, none};

void paint(Label& label, Color color, Color rim) {
    engine::TextStyle style = label.style();
    style.color = color;
    style.outlineColor = rim;
    // A transparent rim means no outline at all, so its width goes to 0 as well.
    style.outline = rim == none ? 0 : rim_width;
    label.setStyle(style);
}

void forgetPurse(engine::Button& button) {
    if (auto* const watch = button.find(purse)) watch->remove();
}

// What the player owns changes while the button is looked at. Whoever taps it agrees to what it says.
void watchPurse(engine::Button& button, const Price& price, HospitalKey paid_with, bool enough, bool urgent) {
    forgetPurse(button);
    auto& watch = button.add<engine::Node>();
    watch.setName(purse);
    // The listener refers to the button itself. A child of the button owns it, so that it doesn't
    // outlive what it draws on.
    watch.own(HospitalInfo::getInstance().listen(
        paid_with, [&button, price, enough, urgent](std::int64_t held, int) {
            // Only a change of `enough` draws again. For a price of 100 coins, going from 120 to
            // 105 does nothing; going to 99 calls showPrice(), which puts a new watch in place of
            // this one.
            if ((held >= std::max(price.money, price.gems)) != enough) showPrice(button, price, urgent);
        }));
    watch.own(button.clicking.listen([price] { agreeTo(price); }));
}

// An empty amount: it costs nothing.
void show(engine::Button& button, const std::string& paid_with, const std::string& amount, const Look& look) {
    button.setImage(look.plate);
    button.setSpends(!amount.empty());
    auto &words = widget<Label>(button, "words"), &number = widget<Label>(button, "price");
    auto& picture = widget<engine::Sprite>(button, "paid_with");
    paint(words, look.words, look.rim);
    paint(number, look.price, look.rim);
    picture.setImage(paid_with);
    number.setText(amount);
    for (engine::Node* const part :
         {static_cast<engine::Node*>(&picture), static_cast<engine::Node*>(&number)})
        part->setVisible(!amount.empty());
    // Measured after the picture and the text are set, since both widths depend on them.
    const float taken = !amount.empty() ? picture.size().width * picture.scaleX() + number.size().width : 0;
    // The words give way to the price only where both share a parent. On a button 200 wide, with
    // 70 taken, they get 200 - 36 - 70 = 94; at least 1 is left to them.
    if (words.parent() == number.parent())
        words.setWidestLine(std::max(1.f, button.size().width - beside_words - taken));
    words.setVisible(!words.text().empty());
    button.arrange();
}

}  // namespace

void showPrice(engine::Button& button, const Price& price, bool urgent) {
    // Gems win when both are set. With neither, the amount is 0, which counts as enough and shows
    // no number.
    const bool in_gems = price.gems > 0;
    const long long amount = in_gems ? price.gems : price.money;
    const HospitalKey paid_with = in_gems ? HospitalKey::gems : HospitalKey::money;
    const bool enough = HospitalInfo::getInstance().held(paid_with) >= amount;
    watchPurse(button, price, paid_with, enough, urgent);
    show(button, in_gems ? "kit/icon_gem.png" : "kit/icon_coin.png", amount > 0 ? formatNumber(amount) : "",
         !enough   ? too_dear
         : !urgent ? unhurried
         : in_gems ? gems
                   : coins);
}

void showPriceIn(engine::Button& button, const std::string& thing, const std::string& amount, bool enough) {
    // A watch left from showPrice() would draw the old price over this one. None is added here, so
    // the caller has to call again when `enough` changes.
    forgetPurse(button);
    show(button, thing, amount, enough ? coins : too_dear);
}
