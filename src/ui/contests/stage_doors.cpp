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
    for (const float side : {-1.f, 1.f}) {
        auto& door = veil.add<engine::Sprite>("stage/scene_shift.png");
        veil.setSpot(door, {.free = true});
        // The inner edges meet in the middle of the screen.
        door.setAnchor({side < 0 ? 1.f : 0.f, 0.5f});
        door.setScale(std::max(half / door.size().width, screen.height / door.size().height));
        const engine::Point open{half + side * half, screen.height / 2}, shut{half, screen.height / 2};
        door.setPosition(open);
        door.run(sequence(moveTo(seconds, shut).eased(engine::Ease::in), engine::wait(closed),
                          moveTo(seconds, open).eased(engine::Ease::out)));
    }
    veil.run(sequence(engine::wait(seconds + closed / 2), engine::call(std::move(change)),
                      engine::wait(seconds + closed / 2), engine::removeNode()));
}
