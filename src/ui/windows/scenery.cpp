#include "ui/windows/scenery.h"

#include <algorithm>

#include "engine/widgets/panel.h"
#include "engine/widgets/scroll.h"

void showRoomLeft(engine::Node& window, engine::ScrollArea& things) {
    // Half hidden, it is still a picture in a row, but not below a list.
    constexpr float seen_at_least = 170;
    engine::Node& picture = *window.find("room_left");
    const engine::Size all = things.size(), taken = things.content().size();
    const bool is_row = all.width > 2 * all.height;
    picture.setVisible(is_row ? all.width - taken.width >= seen_at_least
                              : all.height - taken.height >= picture.size().height);
    // Between the cards nothing of it is seen: it begins below the last one.
    auto* const part = dynamic_cast<engine::Panel*>(&picture);
    if (!is_row || !part) return;
    constexpr float beside_edge = 14, below_card = 16, frame = 8;
    const engine::Size whole = part->children().front()->size();
    const float room = std::min(all.width - taken.width - beside_edge + below_card, all.width - 2 * frame);
    part->setSize({std::clamp(room, 0.f, whole.width), whole.height});
    // Its own place follows from all that is around it.
    static_cast<engine::Panel&>(window).arrange();
}
