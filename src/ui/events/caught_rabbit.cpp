/*
 * Opens a popup when a rabbit is caught, with the egg of its colour and a button to the easter
 * shop. begin() subscribes to the catch signal, and each signal leads to show(), which binds the
 * popup to the easter phase of that moment.
 */
#include "ui/events/caught_rabbit.h"

#include <string>

#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/events/seasons.h"
#include "app/views/open_while.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "app/visitors/rabbits.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/events/season_place.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::widget;

namespace {

constexpr struct {
    const char* egg;
    int words;
} eggs[] = {{"easter/egg_red_big.png", 609479},
            {"easter/egg_green_big.png", 609481},
            {"easter/egg_blue_big.png", 609478},
            {"easter/egg_yellow_big.png", 609480}};

}  // namespace

void CaughtRabbit::begin() {
    caught_ = RabbitVisits::getInstance().caught.listen([this](int colour) { show(colour); });
}

void CaughtRabbit::show(int colour) {
    constexpr float darkness = 177;
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    // Colours count from 1 and the table from 0: colour 3 reads eggs[2], the blue one, while 0 and
    // 5 show nothing.
    if (!layer || colour < 1 || colour > static_cast<int>(std::size(eggs))) return;
    engine::Panel& card = addPopup(*layer, "ui/caught_rabbit.layout", 1, darkness);
    engine::Node& veil = *card.parent();
    const auto& [egg, words] = eggs[colour - 1];
    widget<engine::Sprite>(card, "egg").setImage(egg);
    widget<engine::Label>(card, "words").setText(getlang(words));
    widget<Button>(card, "shop").onClick([&veil] {
        if (isHomeOrTold()) openWindow(DialogId::easter_shop);
        // The veil is the card's parent and takes the card along. It goes even if isHomeOrTold()
        // says no and the shop stays shut.
        veil.remove();
    });
    // The phase is captured at opening, so the condition fails as soon as the season moves on.
    openWhile(veil, [phase = Seasons::getInstance().phase(Season::easter)] {
        return Seasons::getInstance().phase(Season::easter) == phase;
    });
    card.arrange();
}
