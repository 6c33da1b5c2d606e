/*
 * Keeps the state of a layout edit by listening to the room and device managers. Whatever is
 * touched first leaves its old place in the sources, and what is packed lands in the tray. Saving
 * walks through the sources and tells the server of each thing; giving up puts the sources back on
 * the map. If the session ends in the middle of an edit, the destructor writes the layout into the
 * app's record, from which goOn() restores it in a later session.
 */
#include "app/editor/editor_data.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "app/app.h"
#include "app/devices/device_mgr.h"
#include "app/placing/warehouse.h"
#include "app/rooms/room_mgr.h"
#include "data/device_types.h"
#include "data/map/tiles.h"
#include "net/interfaces.h"
#include "net/interfaces/editor.h"

namespace {

// The layout that nobody has saved yet: where everything that was touched stands, or nowhere while it lies in
// the tray. A lost connection or a sleeping device ends the game session, but not the player's work.
struct UnsavedLayout {
    static constexpr Reset reset = Reset::game;
    struct Place {
        Tile start;
        Side door = Side::none;
    };
    using Places = std::map<std::string, std::optional<Place>>;
    // An id that is missing was not touched, one without a place lay in the tray, and one with a
    // place stood there.
    Places rooms, devices;
};

// On another device, things may have changed or gone meanwhile.
template <class Things>
Things standing(const UnsavedLayout::Places& places, const Things& sources) {
    // Type, level and the like come from the source as it is today; only the place is taken from
    // the saved layout. What lay in the tray or has no source any more is left out.
    Things things;
    for (const auto& [id, place] : places) {
        const auto source = sources.find(id);
        if (!place || source == sources.end()) continue;
        auto& thing = things[id] = source->second;
        thing.start = place->start;
        // Rooms have a door, devices don't.
        if constexpr (requires { thing.door; }) thing.door = place->door;
    }
    return things;
}

// Rooms and devices all leave the ground before the first is set down, so that a thing can return
// to where another one stands now.
void stand(const interfaces::PackedRooms& rooms, const interfaces::PackedDevices& devices) {
    auto& all_rooms = RoomMgr::getInstance();
    auto& all_devices = DeviceMgr::getInstance();
    all_rooms.clearPreplaced(rooms);
    all_devices.clearPreplaced(devices);
    all_rooms.rebuild(rooms);
    all_devices.rebuild(devices);
}

void showTray(interfaces::ItemType kind) {
    // The tray also changes while no editor is there to show it.
    if (auto* editor = Services::get<interfaces::Editor>()) editor->update(kind);
}

}  // namespace

// --- The tray

EditorData::EditorData() {
    const auto listen = [this](auto& owner, auto& sources) {
        // try_emplace leaves an id that is already known alone, so the source stays the state
        // before the first touch.
        listening_.push_back(owner.rearranging.listen(
            [&sources](const auto& thing) { sources.try_emplace(thing.id, thing); }));
        listening_.push_back(owner.layoutAnswered.listen([this](bool agreed) { answered(agreed); }));
    };
    auto& rooms = RoomMgr::getInstance();
    auto& devices = DeviceMgr::getInstance();
    listen(rooms, room_sources_);
    listen(devices, device_sources_);
    listening_.push_back(rooms.packed.listen(
        [this](const interfaces::PackedRoom& room) { add(ItemType::room, room.type, room.id, room.level); }));
    listening_.push_back(devices.packed.listen(
        [this](const interfaces::PackedDevice& device) { add(ItemType::device, device.type, device.id); }));
    listening_.push_back(devices.putDown.listen([this](int type, Tile placed) { offerNext(type, placed); }));
}

EditorData::~EditorData() {
    if (!app().isModify) return;
    auto& layout = app().record<UnsavedLayout>();
    for (const auto& [id, source] : room_sources_) {
        const Room* const room = RoomMgr::getInstance().find(id);
        // The brackets create the entry without a place, which means the tray. It gets one only if
        // the room stands; one still in the player's hand therefore counts as packed.
        auto& place = layout.rooms[id];
        if (room && room->getRoomStatus() == RoomStatus::active)
            place = {room->getRoomTile(), room->getRoomDoor()};
    }
    for (const auto& [id, source] : device_sources_) {
        const Device* const device = DeviceMgr::getInstance().find(id);
        const bool stands = device && device->getDeviceStatus() == DeviceStatus::placed;
        // The tray takes no statue: out of the hand it goes back where it was.
        if (!stands && source.type == statue_device) continue;
        auto& place = layout.devices[id];
        if (stands) place = {device->getDevicePos()};
    }
}

bool EditorData::isUnsaved() {
    const auto& layout = app().record<UnsavedLayout>();
    return !layout.rooms.empty() || !layout.devices.empty();
}

void EditorData::goOn() {
    // The record is emptied at once, so a layout is restored a single time and isUnsaved() is
    // false from here on.
    const auto layout = std::exchange(app().record<UnsavedLayout>(), {});
    const auto clear = [](auto& owner, const UnsavedLayout::Places& places) {
        // Both calls make the managers tell how the thing stands, which fills the sources that
        // standing() reads below. pack() also moves it into the tray.
        for (const auto& [id, place] : places) place ? owner.askForPacking(id) : owner.pack(id);
    };
    clear(DeviceMgr::getInstance(), layout.devices);
    clear(RoomMgr::getInstance(), layout.rooms);
    const auto rooms = standing(layout.rooms, room_sources_);
    stand(rooms, standing(layout.devices, device_sources_));
    // Others may stand in their place.
    for (const auto& [id, room] : rooms) {
        if (!RoomMgr::getInstance().find(id)) add(ItemType::room, room.type, id, room.level);
    }
}

void EditorData::add(ItemType kind, int type, const std::string& id, int level) {
    tray(kind)[type][level].push_back(id);
    showTray(kind);
}

// Empty when there is none.
std::string EditorData::takeOut(ItemType kind, int type, std::optional<int> level) {
    Tray& all = tray(kind);
    const auto same = all.find(type);
    if (same == all.end()) return "";
    // The levels are sorted, so the last entry is the highest: of levels 1 and 3 it is 3.
    // std::prev needs at least one level, which holds because emptied types are erased below.
    const auto there = level ? same->second.find(*level) : std::prev(same->second.end());
    if (there == same->second.end()) return "";
    const std::string id = there->second.back();
    there->second.pop_back();
    // No empty lists or types stay behind. obstacle() relies on it when it takes an empty map for
    // an empty tray, and so does back() above.
    if (there->second.empty()) same->second.erase(there);
    if (same->second.empty()) all.erase(same);
    showTray(kind);
    return id;
}

void EditorData::putBack() {
    // Forgotten first, whatever follows. Only a thing that is still in the player's hand goes
    // back; one that was put down stays.
    const auto before = std::exchange(out_, std::nullopt);
    if (!before) return;
    auto& rooms = RoomMgr::getInstance();
    auto& devices = DeviceMgr::getInstance();
    if (before->kind == ItemType::room) {
        const Room* const room = rooms.find(before->id);
        if (room && room->getRoomStatus() == RoomStatus::moving) rooms.pack(before->id);
    } else {
        const Device* const device = devices.find(before->id);
        if (device && device->getDeviceStatus() == DeviceStatus::moving) devices.pack(before->id);
    }
}

std::string EditorData::remove(ItemType kind, int type, std::optional<int> level) {
    // The thing in hand returns to the end of its list before the next is taken from the end.
    // Asking for the same type and level again thus gives the same one.
    putBack();
    const std::string id = takeOut(kind, type, level);
    if (id.empty()) return id;
    out_ = {kind, id};
    if (kind == ItemType::room) {
        RoomMgr::getInstance().preplace(room_sources_.at(id));
    } else {
        // at() needs a source for whatever lies in the tray. Devices have one, as pack() announces
        // their old state before it reports them packed.
        DeviceMgr::getInstance().preplace(device_sources_.at(id));
    }
    return id;
}

// Whoever has put down a device is offered the next of its type, right there.
void EditorData::offerNext(int device_type, Tile placed) {
    // Without another of this type in the tray the row is over, and the next device put down
    // starts a new one.
    if (!devices_.contains(device_type)) return row_.reset();
    // row_ still holds the tile before this one, if the row has begun, and so both tiles go into
    // the choice of the next.
    const auto next = nextInRow(Tiles::getInstance(), device_type, placed, row_);
    row_ = next ? std::optional(placed) : std::nullopt;
    if (!next) return;
    const std::string id = takeOut(ItemType::device, device_type, {});
    out_ = {ItemType::device, id};
    DeviceMgr::getInstance().preplace(device_sources_.at(id), *next);
}

bool EditorData::isInTray(const std::string& device) const {
    for (const auto& [type, levels] : devices_) {
        for (const auto& [level, ids] : levels) {
            if (std::ranges::count(ids, device)) return true;
        }
    }
    return false;
}

// --- The end

EditorData::Obstacle EditorData::obstacle() const {
    if (!rooms_.empty() || RoomMgr::getInstance().isMoving() || DeviceMgr::getInstance().isPlacing())
        return Obstacle::unplaced;
    const auto& stored = Warehouse::getInstance();
    // Space is counted by type, not by device: five of a type that the warehouse doesn't hold yet
    // need one place, two of a type that it holds need none.
    const auto new_types = std::ranges::count_if(
        devices_, [&](const auto& same) { return !stored.isDeviceTakenGrid(same.first); });
    return new_types > stored.getRemainingSpace() ? Obstacle::warehouse_full : Obstacle::none;
}

void EditorData::placeAll() {
    const int parts = static_cast<int>(room_sources_.size() + device_sources_.size());
    // Nothing was touched, so there is no answer to wait for, and listeners hear of success at
    // once.
    if (!parts) return saved(true);
    int part = 0;
    // The count runs on from rooms to devices: two rooms and three devices are parts 1 to 5 of 5.
    // Rooms have no way into storage here, which is why obstacle() reports those left in the tray.
    for (const auto& [id, room] : room_sources_) RoomMgr::getInstance().placed(id, {++part, parts});
    for (const auto& [id, device] : device_sources_) {
        const interfaces::LayoutPart place{++part, parts};
        isInTray(id) ? DeviceMgr::getInstance().packAway(device, place)
                     : DeviceMgr::getInstance().placed(id, place);
    }
}

void EditorData::answered(bool agreed) {
    if (agreed) {
        for (const auto& [type, levels] : devices_) {
            // Level 0 is there for every type in the tray, since devices are added with it and
            // emptied types are erased.
            for (const std::string& id : levels.at(0)) DeviceMgr::getInstance().stored(id, type);
        }
    }
    // Told last, when the devices left over have been handed to the warehouse. The tray itself
    // stays filled until clear().
    saved(agreed);
}

void EditorData::rebuild() {
    stand(room_sources_, device_sources_);
}

// The listeners stay registered, so the next touch begins a new edit with fresh sources.
void EditorData::clear() {
    rooms_.clear();
    devices_.clear();
    room_sources_.clear();
    device_sources_.clear();
    out_.reset();
    row_.reset();
}
