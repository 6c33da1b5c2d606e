/*
 * Puts the best purchase of the moment on a window's sign and leads to the place where it can be
 * made. showBestBuy() asks for the purchase and fills the sign, and a tap hands that same purchase
 * to leadTo(), which picks the window by its kind.
 */
#include "ui/rooms/best_buy_sign.h"

#include "app/config/dialog_id.h"
#include "app/map/tile_mgr.h"
#include "app/rooms/room_dialog_target.h"
#include "app/rooms/room_mgr.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/widgets/button.h"
#include "engine/widgets/tap.h"
#include "ui/rooms/room_ways.h"

using engine::Button;
using engine::Label;
using engine::widget;

std::optional<BestBuy> showBestBuy(engine::Node& window) {
    constexpr int best_buy = 699954, worth_saving = 691805;
    auto& sign = widget<Button>(window, "best_buy");
    auto best = bestBuy();
    sign.setVisible(best.has_value());
    if (!best) return best;
    const bool saves = best->what == BestBuy::What::save;
    widget<Label>(sign, "title").setText(getlang(!saves && isTooDear(*best) ? worth_saving : best_buy));
    // Advice to save has no reason beside it, so its name moves down to the line of the reason.
    widget<Label>(sign, "what").setText(saves ? "" : nameOf(*best));
    widget<Label>(sign, "reason").setText(saves ? nameOf(*best) : reasonFor(*best));
    // The handler keeps its own copy, since `best` is gone when this function returns and the tap
    // comes later.
    sign.onClick([buy = *best] { leadTo(buy); });
    // It stands out over the edge.
    engine::onTap(*sign.find("ribbon"), sign, [&sign] { sign.click(); });
    return best;
}

void leadTo(const BestBuy& buy) {
    switch (buy.what) {
        case BestBuy::What::upgrade: {
            // While this leads to a busy builder, the upgrade window isn't opened.
            if (leadToBusyBuilder()) return;
            const Room* const room = RoomMgr::getInstance().find(buy.room_id);
            // The room is looked up at the tap and may no longer be found.
            if (!room) return;
            lookAt(*room);
            return openWindow(DialogId::room_upgrade, RoomDialogTarget{buy.room_id, room->view().look()});
        }
        case BestBuy::What::hire:
            return openWindow(DialogId::recruit, buy.subject);
        case BestBuy::What::room:
            return leadToRoom(buy.subject);
        case BestBuy::What::research:
            return openWindow(DialogId::research_step, buy.subject);
        case BestBuy::What::land:
            return openWindow(DialogId::unlock_land, buy.land);
        case BestBuy::What::save:
            return openWindow(DialogId::goal);
    }
}
