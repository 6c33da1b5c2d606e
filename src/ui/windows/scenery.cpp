#include "ui/windows/scenery.h"

#include "engine/widgets/scroll.h"

void showRoomLeft(engine::Node& window, engine::ScrollArea& things) {
    // Half hidden, it is still a picture in a row, but not below a list.
    constexpr float seen_at_least = 170;
    engine::Node& picture = *window.find("room_left");
    const engine::Size all = things.size(), taken = things.content().size();
    const bool is_row = all.width > 2 * all.height;
    picture.setVisible(is_row ? all.width - taken.width >= seen_at_least
                              : all.height - taken.height >= picture.size().height);
}
