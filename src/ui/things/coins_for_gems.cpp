#include "ui/things/coins_for_gems.h"

#include <string>

#include "app/controls/confirm_box.h"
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

void offer(engine::Panel& window, const CoinPackRow& pack) {
    constexpr int are_you_sure = 609465, do_it = 603222;
    if (!hasGems(pack.gem)) return;
    ConfirmBox::show(window, {.text = fillText(are_you_sure, pack.gem, pack.money),
                              .choices = {{std::string(getlang(do_it)),
                                           [id = pack.id] { Belongings::getInstance().buyMoney(id); },
                                           ConfirmBox::blue,
                                           {.gems = pack.gem}}}});
}

}  // namespace

CoinsForGems::CoinsForGems(engine::Panel& window) {
    auto& packs = widget<engine::Panel>(window, "packs");
    for (const auto& pack : CoinPackRow::all()) {
        engine::Node& card = packs.adopt(engine::makeFromLayout("ui/ui/pay.layout", "pack"));
        widget<engine::Sprite>(card, "picture").setImage("img/" + std::string(pack.image) + ".png");
        widget<Label>(card, "money").setText(formatNumber(pack.money));
        auto& buy = widget<engine::Button>(card, "buy");
        buy.setName("buy" + std::to_string(pack.id));
        showPrice(buy, {.gems = pack.gem});
        buy.onClick([&window, &pack] { offer(window, pack); });
    }
    window.arrange();
}
