/*
 * Arranges the list first to learn how high its content is, then takes the unused height off both
 * list and window.
 */
#include "app/views/fit_rows.h"

#include <algorithm>

void fitRows(engine::Panel& window, engine::List& list, float lowest) {
    list.arrange();
    const float room = list.size().height;
    // With room for 400, content of 250 and a lowest of 300, the list becomes 300 high and the
    // window loses 100.
    const float high = std::min(room, std::max(lowest, list.content().size().height));
    list.setSize({list.size().width, high});
    window.setSize({window.size().width, window.size().height - room + high});
    window.arrange();
}
