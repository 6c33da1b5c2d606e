/*
 * Builds the panel of buttons that belongs to one room and keeps it beside that room on the
 * screen. The panel's kind selects a pattern of the layout, and whichever buttons that pattern has
 * pass their taps to the room's `pressed`. From the moment it enters, follow() runs every frame:
 * it reads where the room is on the screen, hides or places the panel, and removes it once the
 * room is gone.
 */
#include "app/views/rooms/view/room_buttons.h"

#include <algorithm>
#include <string>
#include <utility>

#include "data/lang.h"
#include "data/map/doorways.h"
#include "data/rooms.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"

using namespace engine;

namespace {

constexpr const char* layout = "ui/room_panel.layout";

// What the menu around the map needs of the screen: most of all in its upper left corner.
constexpr float above = 64, below = 12, beside = 118;
// Kept free at the upper left, but only when the panel reaches that high.
constexpr engine::Size corner{240, 140};
constexpr float walls = 74, gap = 8;

const char* patternOf(RoomPanel panel) {
    switch (panel) {
        case RoomPanel::placing:
            return "placing";
        case RoomPanel::lifted:
            return "lifted";
        case RoomPanel::from_warehouse:
            return "from_warehouse";
        default:
            return "operation";
    }
}

const char* nameOf(RoomButton button) {
    switch (button) {
        case RoomButton::upgrade:
            return "upgrade";
        case RoomButton::info:
            return "info";
        case RoomButton::wallpaper:
            return "wallpaper";
        case RoomButton::move:
            return "move";
        case RoomButton::cancel:
            return "cancel";
        case RoomButton::remove:
            return "remove";
        case RoomButton::store:
            return "store";
        case RoomButton::store_back:
            return "store_back";
        case RoomButton::confirm:
            break;
    }
    return "confirm";
}

// Every button has to stand here, or its taps lead nowhere.
constexpr RoomButton all_buttons[] = {RoomButton::upgrade, RoomButton::info,       RoomButton::wallpaper,
                                      RoomButton::move,    RoomButton::cancel,     RoomButton::remove,
                                      RoomButton::store,   RoomButton::store_back, RoomButton::confirm};

}  // namespace

RoomButtons::RoomButtons(RoomView& room, RoomPanel panel)
    : room_(room), panel_(adopt(makeFromLayout(layout, patternOf(panel)))) {
    for (const RoomButton button : all_buttons) {
        // A pattern need not have all the buttons, so one that isn't found is passed over.
        if (auto* found = dynamic_cast<Button*>(panel_.find(nameOf(button))))
            found->onClick([this, button] {
                if (room_ && room_->pressed) room_->pressed(button);
            });
    }
    if (panel == RoomPanel::operation) describe(room.look());
    static_cast<Panel&>(panel_).arrange();
    setSize(panel_.size());
    // Its position is the middle of its lower edge, which is what follow() reckons with.
    setAnchor({0.5f, 0});
    panel_.setPosition({size().width / 2, size().height / 2});
}

void RoomButtons::describe(const RoomLook& look) {
    const auto* const row = vexa_table_build::get_data(look.type);
    if (row) widget<Label>(panel_, "title").setText(std::string(getlang(row->name)));
    // Nothing to paper.
    if (isReception(look.type) || look.type == rescuer_room)
        widget<Button>(panel_, "wallpaper").setVisible(false);
    widget<Sprite>(panel_, "level").setImage("img/room_level_" + std::to_string(look.level) + ".png");
}

void RoomButtons::setButtonEnabled(RoomButton button, bool enabled) {
    if (auto* found = dynamic_cast<Button*>(panel_.find(nameOf(button)))) found->setEnabled(enabled);
}

void RoomButtons::entered() {
    // Placed at once, so that it isn't seen elsewhere before the first frame.
    follow();
    panel_.setScale(0.6f);
    // The panel inside grows, not this node, whose own scale follow() sets anew every frame.
    panel_.run(scaleTo(0.18, 1).eased(Ease::backOut));
    everyFrame([this](double) { follow(); });
}

// Above the room, else below it, else wherever there is room.
void RoomButtons::follow() {
    if (!room_ || !room_->stage()) return remove();
    const Size screen = engine::stage().size(), room = room_->size();
    const Point low = room_->toScreen({0, 0}), high = room_->toScreen({room.width, room.height + walls});
    const bool seen = high.x > 0 && low.x < screen.width && high.y > 0 && low.y < screen.height;
    setVisible(seen);
    // It stays hidden but keeps following, and shows again when the room comes back into sight.
    if (!seen) return;

    const float highest = screen.height - above - size().height, half = size().width / 2;
    const float over = high.y + gap, under = low.y - gap - size().height;
    // On a screen 640 high, a panel of 100 can stand at 476 at most. A room from 300 to 500 would
    // put it at 508, so it goes below, to 192. With the room's lower edge at 100, below would be
    // -8, less than 12, so it stays above, held at 476.
    const float y = std::clamp(over <= highest || under < below ? over : under, below, highest);
    const float left = y + size().height > screen.height - corner.height ? corner.width : beside;
    // std::clamp needs its lower bound first, so the panel must fit between both margins.
    const float x = std::clamp((low.x + high.x) / 2, left + half, screen.width - beside - half);
    // Undoes the zoom: a room 480 wide that takes 240 on the screen gives a scale of 2.
    setScale(room.width / (high.x - low.x));
    setPosition(parent()->toLocal({x, y}));
}
