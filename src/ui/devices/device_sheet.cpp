/*
 * Fills the screen with the devices that have an image, row by row from the top left, each
 * followed by a worn copy if its time is above zero.
 */
#include "ui/devices/device_sheet.h"

#include "app/devices/device_view.h"
#include "engine/engine.h"
#include "engine/stage.h"

using namespace engine;

void showDevices(Node& screen) {
    constexpr float wide = 128, high = 150, scale = 0.6f;
    auto& rows = screen.add<Node>();
    rows.setAnchor({0, 0});
    rows.setScale(scale);
    // The layer is shrunk, so the stage's size is divided by the scale to find its edges in the
    // layer's own points: a stage 1920 wide has about 3200 of them.
    const Point corner{stage().size().width / scale, stage().size().height / scale};
    Point place{wide / 2, corner.y - high};
    const auto add = [&](const ObjectType& type, bool worn) {
        auto& view = rows.add<DeviceView>(type, "");
        view.setPosition(place);
        if (worn) view.showWorn(true);
        place.x += wide;
        if (place.x + wide / 2 > corner.x) place = {wide / 2, place.y - high};
    };
    for (const DeviceRow& row : DeviceRow::all()) {
        const ObjectType* const type = ObjectType::get(row.id);
        if (!type || type->img.empty()) continue;
        add(*type, false);
        if (row.time > 0) add(*type, true);
    }
}
