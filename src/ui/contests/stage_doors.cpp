/*
 * Covers the screen with two sliding sprites and calls the given function while they are shut. The
 * sprites and the timed call belong to one veil on the message box layer, which removes itself at
 * the end. The function returns at once and the change follows later, except without that layer,
 * when it happens immediately.
 */
#include "ui/contests/stage_doors.h"

#include <algorithm>
#include <utility>

#include "app/config/layers.h"
#include "app/views/ui_layers.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/veil.h"

void changeBehindDoors(std::function<void()> change) {
    constexpr double seconds = 0.3, closed = 0.5;
    engine::Node* const layer = UILayers::getInstance().getLayer(msgbox_layer);
    if (!layer) return change();
    auto& veil = layer->add<engine::Veil>(0);
    const engine::Size screen = engine::stage().size();
    const float half = screen.width / 2;
    for (const bool left : {true, false}) {
        auto& door = veil.add<engine::Sprite>("stage/door.png");
        veil.setSpot(door, {.free = true});
        // The inner edges meet in the middle of the screen.
        door.setAnchor({left ? 1.f : 0.f, 0.5f});
        door.setFlipped(left);
        // The largest factor wins, so a door covers half the width and the full height and is
        // never shrunk. For a half of 960, a height of 1080 and a door of 400 by 800, that is 2.4.
        door.setScale(std::max({1.f, half / door.size().width, screen.height / door.size().height}));
        // The window is in the middle of what shows of a door.
        door.add<engine::Sprite>(left ? "stage/door_patient.png" : "stage/door_meadow.png")
            .setPosition({half / door.scaleX() / 2, door.size().height / 2});
        const engine::Point open{left ? 0 : screen.width, screen.height / 2}, shut{half, screen.height / 2};
        door.setPosition(open);
        door.run(sequence(moveTo(seconds, shut).eased(engine::Ease::in), engine::wait(closed),
                          moveTo(seconds, open).eased(engine::Ease::out)));
    }
    // Runs beside the doors' own actions and must keep time with them. They are shut from 0.3 to
    // 0.8 seconds, the change comes at 0.55, and the veil goes at 1.1, when they are open again.
    veil.run(sequence(engine::wait(seconds + closed / 2), engine::call(std::move(change)),
                      engine::wait(seconds + closed / 2), engine::removeNode()));
}
