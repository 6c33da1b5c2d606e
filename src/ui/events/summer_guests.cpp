#include "ui/events/summer_guests.h"

#include "data/summer.h"
#include "engine/layout.h"

void showGuests(engine::Panel& row, int cured, int lost, float scale) {
    row.removeChildren();
    for (int number = 1; number <= summer::patients; ++number) {
        engine::Node& guest = row.adopt(engine::makeFromLayout("ui/ui/summer_2022_ui.layout", "sunbather"));
        const bool is_cured = number <= cured, is_lost = !is_cured && number <= cured + lost;
        guest.find("cured")->setVisible(is_cured);
        guest.find("lost")->setVisible(is_lost);
        guest.find("waits")->setVisible(!is_cured && !is_lost);
        guest.setScale(scale);
    }
}
