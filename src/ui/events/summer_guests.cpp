/*
 * Rebuilds a row of guests from scratch, each showing one of three cells according to how many
 * were cured and lost.
 */
#include "ui/events/summer_guests.h"

#include <string>
#include <string_view>

#include "data/summer.h"
#include "engine/layout.h"
#include "engine/sprite.h"

void showGuests(engine::Panel& row, int cured, int lost, float scale) {
    row.removeChildren();
    for (int number = 1; number <= summer::patients; ++number) {
        engine::Node& guest = row.adopt(engine::makeFromLayout("ui/ui/summer_2022_ui.layout", "sunbather"));
        const std::string face = "summer/guest_" + std::to_string(number) + ".png";
        // The cured come first, then the lost. With 4 cured and 2 lost, guests 1 to 4 are cured, 5
        // and 6 lost, the rest wait.
        const std::string_view now = number <= cured ? "cured" : number <= cured + lost ? "lost" : "waits";
        for (const char* const cell : {"waits", "cured", "lost"}) {
            guest.find(cell)->setVisible(cell == now);
            engine::widget<engine::Sprite>(*guest.find(cell), "face").setImage(face);
        }
        guest.setScale(scale);
    }
}
