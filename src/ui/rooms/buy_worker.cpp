/*
 * Sells a worker for gems: the button shows the price, and its second tap closes the window and
 * sends the request. The price depends on the number of workers and on a perk, and is worked out
 * at each use.
 */
#include "ui/rooms/buy_worker.h"

#include "app/config/dialog_id.h"
#include "app/events/actives_mgr.h"
#include "app/rooms/worker.h"
#include "app/views/paying.h"
#include "app/views/price_button.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/perks.h"
#include "data/prices.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {
constexpr int title = 606233, more_at_a_time = 606234;
}

BuyWorker::BuyWorker(engine::Panel& window) {
    widget<Label>(window, "title").setText(getlang(title));
    widget<Label>(window, "message").setText(getlang(more_at_a_time));
    window.arrange();
    auto& button = widget<Button>(window, "buy");
    const auto show = [&button] { showPrice(button, {.gems = price()}); };
    show();
    // The button owns this listener because show holds a reference to it.
    button.own(ActivesMgr::getInstance().changed.listen(show));
    onSecondTap(button, buy);
}

int BuyWorker::price() {
    return builderPrice(worker::getInstance().getWorkerNum(),
                        ActivesMgr::getInstance().getBuffer(perk::builder_price));
}

void BuyWorker::buy() {
    closeWindow(DialogId::BUY_WORKER);
    // buy is static and needs nothing from the window closed above. The request goes out only if
    // hasGems agrees to the price of this moment.
    if (hasGems(price())) worker::getInstance().request_to_add_worker();
}
