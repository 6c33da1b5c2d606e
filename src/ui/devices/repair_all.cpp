/*
 * Shows worn plants and machines as two jobs under one price, and plays both once the repair has
 * gone through. The list of devices is taken once, at construction, so the numbers, the price and
 * the repair all speak of the same devices. Confirming hands the list to the device manager, whose
 * callback calls begin, which runs the pictures and has the window closed after them.
 */
#include "ui/devices/repair_all.h"

#include <algorithm>

#include "app/config/dialog_id.h"
#include "app/devices/device_mgr.h"
#include "app/prices/price_button.h"
#include "app/views/windows.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/button.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

constexpr double frame_seconds = 0.1;
constexpr int frames_shown = 10;

int plantsAmong(const std::vector<std::string>& ids) {
    return static_cast<int>(std::ranges::count_if(ids, [](const std::string& id) {
        return DeviceMgr::getInstance().find(id)->getDeviceExType() == DeviceKind::plant;
    }));
}

}  // namespace

RepairAll::RepairAll(engine::Panel& window)
    : window_(window), devices_(DeviceMgr::getInstance().wornDevices()) {
    // Whatever is no plant counts as a machine: 7 worn devices with 3 plants among them leave 4
    // machines.
    const int plants = plantsAmong(devices_), machines = static_cast<int>(devices_.size()) - plants;
    works_ = {show("plants", "watering", "watering_", plants),
              show("machines", "service", "maintain_", machines)};
    auto& confirm = widget<Button>(window, "confirm");
    showPrice(confirm, {.money = DeviceMgr::repairPrice(devices_)});
    confirm.setVisible(!devices_.empty());
    // A question about missing coins takes the place of this window.
    confirm.onClick([this, here = engine::Handle<>(window)] {
        // The callback may come when the window is gone, so the handle is checked before anything
        // of this object is touched.
        DeviceMgr::getInstance().repair(devices_, [this, here] {
            if (here) begin();
        });
    });
    window.arrange();
}

RepairAll::Work RepairAll::show(const char* job, const char* sheet, const char* frames, int number) {
    auto& card = widget<engine::Panel>(window_, job);
    widget<Label>(card, "count").setText(std::to_string(number));
    engine::spriteFrames().load(std::string("ui/ui_building/article_service/") + sheet);
    auto& picture =
        widget<engine::Panel>(card, "place").add<engine::Sprite>("#" + std::string(frames) + "0001");
    picture.setScale(1.4f);
    picture.setGray(number == 0);
    // Empty frames mark a job with nothing to do: its picture stays gray, and begin passes over
    // it.
    return {picture, number ? frames : ""};
}

void RepairAll::begin() {
    // A second click while the pictures run would order the repair again.
    widget<Button>(window_, "confirm").setEnabled(false);
    for (const Work& work : works_) {
        if (work.picture && !work.frames.empty())
            work.picture->run(
                animate(engine::framesOf(work.frames + "%04d", frame_seconds, 1, frames_shown)));
    }
    // Ten frames of 0.1 seconds: the window stays for the 1 second that one run through them
    // takes.
    window_.once(frame_seconds * frames_shown, [] { closeWindow(DialogId::repair_all); });
}
