// Plants wither and machines break after a while by the server's clock. The player waters and repairs them,
// one at a time or all at once.
#include <algorithm>
#include <cstdlib>
#include <set>

#include "app/app.h"
#include "app/devices/device_mgr.h"
#include "app/devices/worn.h"
#include "app/prices/paying.h"
#include "app/server_link.h"
#include "app/sound/sound_manager.h"
#include "app/views/send_once.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/serialize.h"

namespace {
// How many seconds pass between two refresh_time requests once the first answer has started the
// ticker.
constexpr double pass_seconds = 60;
// In tiles.
constexpr int neighbours = 10;

// Whether bubbles over two things so many tiles apart would lie over one another.
bool wouldCover(Tile way) {
    // A step along x moves a bubble 16 points sideways and 8 up or down, a step along y the same
    // with the side reversed; hence the difference and the sum. Two tiles along x give 32 and 16,
    // both under 44, so the bubbles overlap; three give 48 and don't.
    constexpr int aside = 16, up = 8, bubble = 44;
    return aside * std::abs(way.x - way.y) < bubble && up * std::abs(way.x + way.y) < bubble;
}
}  // namespace

// The first answer with a time starts things off: it asks for the device list and sets the ticker.
// Later ones let the devices wear.
void DeviceMgr::onRefreshTime(const Value& answer) {
    if (!app().isMyCity || !answer["time"].exists()) return;
    // Has to be read before the next line fills server_time_, or no answer would count as the
    // first.
    const bool first = !server_time_;
    server_time_ = answer["time"].integer();
    // Nothing wears while the hospital is rearranged.
    if (!first && app().isModify) return;
    if (!first) return wear();
    ServerLink::getInstance().send("device_list");
    ticker_ = engine::scheduler().every(pass_seconds, [] { ServerLink::getInstance().send("refresh_time"); });
}

// The game's clock goes on between the server's answers.
std::int64_t DeviceMgr::now() const {
    // The later of the two clocks counts: with 1000 from the server and 1030 in the game it is
    // 1030. Before the first answer the server's side counts as 0.
    return std::max(server_time_.value_or(0), app().server_time);
}

// The statistics come last so that they are taken after every device has been brought up to date.
void DeviceMgr::wear() {
    for (const auto& [id, device] : placed_) device->wearAt(now());
    statistics();
}

// A bubble over each would hide the hospital: neighbours that need the same care share one.
void DeviceMgr::gatherRepairs() const {
    // The two lists run in step, and the front device alone decides who else belongs to the group.
    struct Group {
        std::vector<Device*> devices;
        std::vector<std::string> ids;
    };
    std::vector<Group> groups;
    for (const auto& [id, device] : placed_) {
        // While the hospital is rearranged, a bubble would only be in the way.
        if (!device->isWorn() || app().isModify) {
            // An empty list takes away a bubble left from an earlier pass.
            device->askForRepair({});
            continue;
        }
        // The distance is measured to the group's first device, not to its nearest. If that stands
        // at x = 0, one at 10 joins, but one at 11 opens a new group although it is next to the
        // one at 10.
        const auto group = std::ranges::find_if(groups, [&device](const Group& other) {
            const Device& first = *other.devices.front();
            const Tile way = device->getDevicePos() - first.getDevicePos();
            return std::max(std::abs(way.x), std::abs(way.y)) <= neighbours &&
                   device->getDeviceExType() == first.getDeviceExType();
        });
        if (group == groups.end()) {
            groups.push_back({{device.get()}, {id}});
        } else {
            group->devices.push_back(device.get());
            group->ids.push_back(id);
        }
    }
    std::vector<Tile> asking;
    for (Group& group : groups) {
        // The group's bubble goes to its first device that keeps clear of the bubbles chosen so
        // far. If there is none, the front device speaks and the overlap is accepted.
        const auto stands_apart = std::ranges::find_if(group.devices, [&asking](const Device* one) {
            return std::ranges::none_of(
                asking, [one](Tile other) { return wouldCover(one->getDevicePos() - other); });
        });
        Device* const speaker = stands_apart == group.devices.end() ? group.devices.front() : *stands_apart;
        asking.push_back(speaker->getDevicePos());
        // The others get an empty list, so a former speaker loses its bubble. The ids are moved
        // just once, as the speaker is in the group once.
        for (Device* const one : group.devices)
            one->askForRepair(one == speaker ? std::move(group.ids) : std::vector<std::string>());
    }
}

std::vector<std::string> DeviceMgr::wornDevices() const {
    std::vector<std::string> worn;
    for (const auto& [id, device] : placed_) {
        if (device->isWorn()) worn.push_back(id);
    }
    return worn;
}

bool isAnyWorn(DeviceKind kind) {
    const auto& devices = DeviceMgr::getInstance();
    return std::ranges::any_of(devices.wornDevices(), [&](const std::string& id) {
        return devices.find(id)->getDeviceExType() == kind;
    });
}

// Ids that aren't found cost nothing, and an id that is listed twice is paid twice.
int DeviceMgr::repairPrice(const std::vector<std::string>& ids) {
    int price = 0;
    for (const std::string& id : ids) {
        if (const Device* const device = getInstance().find(id)) price += device->row().cost;
    }
    return price;
}

// The ids and `then` are copied into the callback, which may outlive this call. Devices are looked
// up again there, since one may have gone since the price was summed up.
void DeviceMgr::repair(const std::vector<std::string>& ids, const std::function<void()>& then) {
    afford({repairPrice(ids), 0}, [ids, then](bool in_gems) {
        Value list = Value::table();
        for (const std::string& id : ids) {
            const Device* const device = getInstance().find(id);
            if (!device) continue;
            // The ids are sorted by device type: a and b of type 7 and c of type 9 become 7 with a
            // and b, 9 with c. The longer list has to be set again under its type.
            Value same = list[static_cast<double>(device->getDeviceType())];
            same.add(id);
            list.set(device->getDeviceType(), std::move(same));
        }
        Value wish = {{"list", std::move(list)}};
        if (in_gems) wish.set("gold", "1");
        // `then` runs once the request is accepted for sending. The repair itself shows in
        // onDeviceRepair.
        if (trySendOnce("device_repair", wish) && then) then();
    });
}

// The answer lists new times by type and then by id. A device is mended by taking its new time and
// working out its wear again from that.
void DeviceMgr::onDeviceRepair(const Value& answer) {
    // Of many plants one hears the first, and of machines as well.
    std::set<SoundId> heard;
    for (const auto& [type, since] : unserialize(answer["list"])) {
        for (const auto& [id, time] : since) {
            Device* const device = find(id.text());
            if (!device) continue;
            device->setTime(time.integer());
            // The cost and the sound are only for a device for which wearAt returns true and which
            // is no longer worn.
            if (!device->wearAt(now()) || device->isWorn()) continue;
            device->view().showCost(device->row().cost);
            const bool plant = device->getDeviceExType() == DeviceKind::plant;
            const SoundId sound = plant ? SoundId::flowers : SoundId::building;
            // The insertion fails for a sound already heard in this answer, so three plants and a
            // machine make two sounds, not four.
            if (heard.insert(sound).second) SoundManager::getInstance().playSound(sound);
        }
    }
    statistics();
}

// Only asks the server for it; the device isn't changed here. True means that a request went out.
bool DeviceMgr::breakDown(Tile tile) const {
    if (!app().isMyCity) return false;
    for (const auto& [id, device] : placed_) {
        // Passed over are devices elsewhere, those whose row has a time of 0 and those that are
        // worn already.
        if (device->getDevicePos() != tile || device->row().time == 0 || device->isWorn()) continue;
        ServerLink::getInstance().send("devices_refresh",
                                       {{"did", device->getDeviceId()}, {"dtp", device->getDeviceType()}});
        return true;
    }
    return false;
}
