/*
 * Lists the coin packs with their prices in gems, and asks before one is bought. A hint appears
 * when an offer still waiting in the sales gives more coins for a gem than the best pack here.
 * That is worked out once, when the window is made.
 */
#include "ui/things/coins_for_gems.h"

#include <algorithm>
#include <string>

#include "app/controls/confirm_box.h"
#include "app/hospital_info.h"
#include "app/offers/sales.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/things/belongings.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"

using engine::Label;
using engine::widget;

namespace {

// Without enough gems, as hasGems() judges, no question is asked. The purchase takes only the
// pack's id, copied for when the answer comes.
void offer(engine::Panel& window, const CoinPackRow& pack) {
    constexpr int are_you_sure = 609465, do_it = 603222;
    if (!hasGems(pack.gem)) return;
    ConfirmBox::show(window, {.text = fillText(are_you_sure, pack.gem, pack.money),
                              .choices = {{std::string(getlang(do_it)),
                                           [id = pack.id] { Belongings::getInstance().buyMoney(id); },
                                           ConfirmBox::blue,
                                           {.gems = pack.gem}}}});
}

// Counts only the coins in the pack and nothing else it holds: 5000 coins for 50 gems give 100.
// The price is taken as at least 1, so one of 0 can't divide by zero.
double coinsForAGem(const Sales::Offer& pack) {
    double coins = 0;
    for (const auto& [item, number] : goodsIn(*pack.row, HospitalInfo::getInstance().getLevel()))
        coins += item == money_item ? number : 0;
    return coins / static_cast<double>(std::max(1LL, Sales::getInstance().price(*pack.row)));
}

// Each can be bought once a day.
bool arePacksCheaper() {
    // The best rate among the packs here: with 1000 coins for 10 gems and 6000 for 50, it is 120.
    // An offer has to beat that, not just equal it.
    double here = 0;
    for (const auto& pack : CoinPackRow::all())
        here = std::max(here, static_cast<double>(pack.money) / pack.gem);
    return std::ranges::any_of(Sales::getInstance().offers(), [here](const Sales::Offer& pack) {
        return pack.row->group() == OfferGroup::value && pack.waits && coinsForAGem(pack) > here;
    });
}

}  // namespace

CoinsForGems::CoinsForGems(engine::Panel& window) {
    auto& packs = widget<engine::Panel>(window, "packs");
    for (const auto& pack : CoinPackRow::all()) {
        engine::Node& card = packs.adopt(engine::makeFromLayout("ui/ui/pay.layout", "pack"));
        widget<engine::Sprite>(card, "picture").setImage("img/" + std::string(pack.image) + ".png");
        widget<Label>(card, "money").setText(formatNumber(pack.money));
        auto& buy = widget<engine::Button>(card, "buy");
        // Renamed after it has been found, so that each pack's button has a name of its own.
        buy.setName("buy" + std::to_string(pack.id));
        showPrice(buy, {.gems = pack.gem});
        // Holds references to the window and the row, so both must last as long as the button.
        buy.onClick([&window, &pack] { offer(window, pack); });
    }
    widget<engine::Button>(window, "todays_packs").onClick([] {
        Sales::getInstance().open(SalesTab::value);
    });
    engine::Node& cheaper = *window.find("cheaper");
    cheaper.setVisible(arePacksCheaper());
    constexpr float room_for_it = 54;
    // The window grows before it is arranged, so the hint has its room when the parts are placed.
    if (cheaper.visible()) window.setSize({window.size().width, window.size().height + room_for_it});
    window.arrange();
}
