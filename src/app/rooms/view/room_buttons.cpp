/*
 * Puts the buttons of one panel around a room and passes each press to the room's own handler. The
 * panel value selects the part of the layout and how much space is kept free around the room,
 * after which some panels get their title or question filled in. Names and enumeration values are
 * matched by position.
 */
#include "app/rooms/view/room_buttons.h"

#include <iterator>
#include <string>
#include <string_view>

#include "data/lang.h"
#include "data/rooms.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/interfaces/room_worth.h"
#include "net/interfaces/tutorial.h"

using engine::widget;

namespace {

// Over its floor a room has walls, the reception a desk with the sign on it; arrows stand below one that is
// placed.
constexpr float walls = 74, outlined = 67, desk = 58, arrows = 40;

// In the layout, in the order of the enumerations.
constexpr std::string_view panels[] = {"", "operation", "placing", "lifted", "from_warehouse", "doors"};
// Used in both directions: a press on the fourth name arrives as the RoomButton of value 3, and
// setButtonEnabled finds the name by that value. A new enumerator needs its name at the same
// position.
constexpr std::string_view names[] = {"upgrade", "info",  "wallpaper",  "move",   "cancel",
                                      "remove",  "store", "store_back", "confirm"};

ButtonsAround::Reach reachOf(const RoomView& room, RoomPanel panel) {
    // An ordinary room being placed gives {74, 40, 67}; the reception in operation gives {58, 0,
    // 0}.
    const bool has_walls = !isReception(room.look().type) && room.look().type != rescuer_room;
    return {isReception(room.look().type) ? desk : walls, panel == RoomPanel::operation ? 0 : arrows,
            has_walls ? outlined : 0};
}

}  // namespace

RoomButtons::RoomButtons(RoomView& room, RoomPanel panel)
    : ButtonsAround(room, std::string(panels[static_cast<std::size_t>(panel)]), reachOf(room, panel)) {
    for (std::size_t i = 0; i < std::size(names); ++i) {
        onPress(names[i], [&room, button = static_cast<RoomButton>(i)] {
            // Looked up at the moment of the press, so the handler may be set after the buttons
            // are made. The room must outlive them.
            if (room.pressed) room.pressed(button);
        });
    }
    if (panel == RoomPanel::operation) describe(room.look());
    if (panel == RoomPanel::placing) promise(room.look());
    // Whoever is led is told so already.
    if (panel == RoomPanel::doors) {
        // The parameter hides the method of the same name, hence this->. Showing or hiding the
        // question changes the panel, so it is arranged again afterwards.
        this->panel().find("question")->setVisible(!interfaces::tutorialRuns());
        arrange();
    }
}

void RoomButtons::promise(const RoomLook& look) {
    // Without the service, or with nothing to say, the words are empty and the "worth" part is
    // hidden.
    auto* const worth = Services::get<interfaces::RoomWorth>();
    const std::string words = worth ? worth->ofAnother(look.type) : "";
    panel().find("worth")->setVisible(!words.empty());
    setTitle(words);
}

void RoomButtons::describe(const RoomLook& look) {
    // Nothing to paper.
    if (isReception(look.type) || look.type == rescuer_room)
        widget<engine::Button>(panel(), "wallpaper").setVisible(false);
    widget<engine::Sprite>(panel(), "level")
        .setImage("img/room_level_" + std::to_string(look.level) + ".png");
    // A type without a row leaves the title as it was.
    if (const auto* const row = RoomTypeRow::get(look.type)) setTitle(getlang(row->name));
}

void RoomButtons::setButtonEnabled(RoomButton button, bool enabled) {
    ButtonsAround::setButtonEnabled(names[static_cast<std::size_t>(button)], enabled);
}
