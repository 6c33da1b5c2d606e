/*
 * Shows how long red packets can still be come by and how many wait, anew whenever the pile
 * changes and once a second for the clock; the button closes this window and opens the first
 * packet.
 */
#include "ui/events/red_packet_view.h"

#include <string>

#include "app/config/dialog_id.h"
#include "app/events/gift_pile.h"
#include "app/events/seasons.h"
#include "app/views/windows.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/events/gift_popups.h"

using engine::widget;

RedPacketView::RedPacketView(engine::Panel& window) : window_(window) {
    widget<engine::Button>(window, "open").onClick([] {
        closeWindow(DialogId::red_packet);
        showRedPacket();
    });
    window.own(RedPackets::getInstance().changed.listen([this] { show(); }));
    window.every(1, [this] { show(); });
    show();
}

void RedPacketView::show() {
    const auto waiting = RedPackets::getInstance().waiting().size();
    widget<engine::Label>(window_, "clock").setText(Seasons::getInstance().timeText(Season::red_packets));
    widget<engine::Label>(window_, "count").setText("(" + std::to_string(waiting) + ")");
    // With none waiting the count still reads (0), but there is nothing to open.
    window_.find("open")->setVisible(waiting > 0);
    window_.arrange();
}
