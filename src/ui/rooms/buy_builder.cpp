/*
 * Offers a builder on a button that shows the price in gems, and buys on the second tap. The price
 * is worked out afresh from the number of builders and the bonus rate, both for showing and for
 * buying.
 */
#include "ui/rooms/buy_builder.h"

#include "app/config/dialog_id.h"
#include "app/events/bonus_days.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/rooms/builders.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/perks.h"
#include "data/prices.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/windows/keep_up.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {
constexpr int title = 606233, more_at_a_time = 606234;
}

BuyBuilder::BuyBuilder(engine::Panel& window) {
    widget<Label>(window, "title").setText(getlang(title));
    widget<Label>(window, "message").setText(getlang(more_at_a_time));
    window.arrange();
    auto& button = widget<Button>(window, "buy");
    const auto show = [&button] { showPrice(button, {.gems = price()}); };
    show();
    // Draws the price again while the window is open, as the rate behind it may change.
    keepUp(window, show);
    onSecondTap(button, buy);
}

int BuyBuilder::price() {
    return builderPrice(Builders::getInstance().getWorkerNum(),
                        BonusDays::getInstance().rate(perk::builder_price));
}

void BuyBuilder::buy() {
    closeWindow(DialogId::buy_builder);
    // The price is asked for again here, so the rate at the moment of buying counts. Without
    // enough gems, nothing is bought.
    if (hasGems(price())) Builders::getInstance().buyBuilder();
}
