#include "app/rooms/view/room_buttons.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <string_view>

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
constexpr engine::Size corner{240, 140};
// Over its floor a room has walls, the reception a desk with the sign on it; arrows stand below one that is
// placed.
constexpr float walls = 74, desk = 58, gap = 8, arrows = 40;

// In the layout, in the order of the enumerations.
constexpr std::string_view panels[] = {"", "operation", "placing", "lifted", "from_warehouse"};
constexpr std::string_view names[] = {"upgrade", "info",  "wallpaper",  "move",   "cancel",
                                      "remove",  "store", "store_back", "confirm"};

// On a narrow screen there may be no room between the two.
float within(float lowest, float place, float highest) {
    return std::max(lowest, std::min(place, highest));
}

}  // namespace

RoomButtons::RoomButtons(RoomView& room, RoomPanel panel)
    : room_(room),
      above_(isReception(room.look().type) ? desk : walls),
      below_(panel == RoomPanel::operation ? 0 : arrows),
      panel_(adopt(makeFromLayout(layout, std::string(panels[static_cast<std::size_t>(panel)])))) {
    for (std::size_t i = 0; i < std::size(names); ++i) {
        if (auto* found = dynamic_cast<Button*>(panel_.find(names[i])))
            found->onClick([this, button = static_cast<RoomButton>(i)] {
                if (room_ && room_->pressed) room_->pressed(button);
            });
    }
    if (panel == RoomPanel::operation) describe(room.look());
    static_cast<Panel&>(panel_).arrange();
    setSize(panel_.size());
    setAnchor({0.5f, 0});
    panel_.setPosition({size().width / 2, size().height / 2});
}

void RoomButtons::describe(const RoomLook& look) {
    const auto* const row = vexa_table_build::get_data(look.type);
    if (row) widget<Label>(panel_, "title").setText(getlang(row->name));
    // Nothing to paper.
    if (isReception(look.type) || look.type == rescuer_room)
        widget<Button>(panel_, "wallpaper").setVisible(false);
    widget<Sprite>(panel_, "level").setImage("img/room_level_" + std::to_string(look.level) + ".png");
}

void RoomButtons::setButtonEnabled(RoomButton button, bool enabled) {
    if (auto* found = dynamic_cast<Button*>(panel_.find(names[static_cast<std::size_t>(button)])))
        found->setEnabled(enabled);
}

void RoomButtons::entered() {
    follow();
    panel_.setScale(0.6f);
    panel_.run(scaleTo(0.18, 1).eased(Ease::backOut));
    everyFrame([this](double) { follow(); });
}

// Above the room, else below it, else wherever there is room.
void RoomButtons::follow() {
    if (!room_ || !room_->stage()) return remove();
    const Size screen = engine::stage().size(), room = room_->size();
    const Point low = room_->toScreen({0, -below_}),
                high = room_->toScreen({room.width, room.height + above_});
    const bool seen = high.x > 0 && low.x < screen.width && high.y > 0 && low.y < screen.height;
    setVisible(seen);
    if (!seen) return;

    const float highest = screen.height - above - size().height, half = size().width / 2;
    const float over = high.y + gap, under = low.y - gap - size().height;
    const float y = within(below, over <= highest || under < below ? over : under, highest);
    const float left = y + size().height > screen.height - corner.height ? corner.width : beside;
    const float x = within(left + half, (low.x + high.x) / 2, screen.width - beside - half);
    setScale(room.width / (high.x - low.x));
    setPosition(parent()->toLocal({x, y}));
}
