#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/devices/device.h"
#include "app/placing/things.h"
#include "data/prices.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "net/interfaces/packed_items.h"

// All plants, seats and machines of the hospital on show. It loads them, lets the player buy and place them,
// watches their wear, and hands every answer of the server to the device that it is about.
//
//     if (Device* device = DeviceMgr::getInstance().find(id)) device->footprint();
class DeviceMgr final : public SessionModule<DeviceMgr>, public Things<Device> {
 public:
    using Devices = std::map<std::string, std::unique_ptr<Device>>;

    DeviceMgr();

    // --- The hospital on show.

    // Asks for the server's time, which the wear counts by, and then for the own devices.
    void begin();
    // During a visit.
    void requestOthersDeviceList(const std::string& player_id);
    // Before another hospital comes on show.
    void clean();

    // --- Which devices there are.

    // One that stands on the map, or null.
    Device* find(const std::string& id) const override;
    const Devices& getAllDevices() const { return placed_; }
    // The ids in the warehouse, by type.
    const std::map<int, std::vector<std::string>>& getStoredDevices() const { return stored_; }
    int placesTaken() const override { return static_cast<int>(stored_.size()); }
    bool isDeviceStored(int type) const override { return stored_.contains(type); }

    // What they do for the people around them, and that it has changed.
    const Comfort& comfort() const { return comfort_; }
    // Says so to everybody.
    void statistics();
    engine::Signal<> changed;
    // The player's first of its kind stands there: the advisor has something to say about it, by the number.
    engine::Signal<int> firstOfItsKind;

    // --- What the player does.

    // Lets the player place a new device; `need_gem`: gems take the place of the missing money.
    void addItem(int type, bool need_gem, std::optional<Tile> start = {}, bool another = false);
    void loadFromStorage(int type, std::optional<Tile> start = {});
    void dropNew() override;
    bool isPlacing() const override;
    // Nothing is in the hand, and the server has answered about every device.
    bool isSettled() const;
    const engine::Node* held() const override;
    int request() const override;
    void putBack() override;
    void endRow() override;
    // For a new room that fits nowhere.
    std::vector<Movable> whoCanMove() const override;
    void standAt(const std::string& id, Tile start, Side door) override;
    void tellPlace(const std::string& id) const override;
    void takeAway(const std::string& id) override;
    bool canStore(const std::vector<std::string>& ids) const override;
    // Shows the buttons around a device, and closes all others.
    void showPanel(const std::string& id);

    // --- Wear: device_wear.cpp.

    // Those that need water or a repair.
    std::vector<std::string> wornDevices() const;
    static int repairPrice(const std::vector<std::string>& ids);
    // What one costs today.
    static Price priceOf(const DeviceRow& device);
    // Asks for the coins that are missing; `then` follows once the server is asked.
    void repair(const std::vector<std::string>& ids, const std::function<void()>& then = {});
    // The device that stands there breaks down; false when it can't.
    bool breakDown(Tile tile) const;

    // --- The layout editor: devices_editor.cpp.

    // Takes a device off the map into the editor's tray; without an id everything but the statues.
    void pack(const std::string& id);
    void pack();
    // Tells the editor where a device stands, before that changes.
    void askForPacking(const std::string& id) const;
    // Before a device is moved or taken away; once it is in the tray.
    engine::Signal<const interfaces::PackedDevice&> rearranging, packed;
    // Whether the server has taken the layout that the player has made.
    engine::Signal<bool> layoutAnswered;
    // Back on the map, in the player's hand: there, or in the middle of the screen.
    void preplace(const interfaces::PackedDevice& device, std::optional<Tile> start = {});
    // One has been put down, of this type.
    engine::Signal<int, Tile> putDown;
    // Both tell the server: where it stands now, or that it goes into the warehouse.
    void placed(const std::string& id, interfaces::LayoutPart part) const;
    void packAway(const interfaces::PackedDevice& device, interfaces::LayoutPart part) const;
    // It is in the warehouse.
    void stored(const std::string& id, int type);
    void clearPreplaced(const interfaces::PackedDevices& devices);
    // One whose place is taken goes into the tray.
    void rebuild(const interfaces::PackedDevices& devices);

 private:
    const Device* heldDevice() const;
    void load(const Value& list);
    static bool isFree(TileRect footprint);
    void place(const std::string& id, const DeviceRecord& record);
    void offerNext(int type, Tile placed, bool from_warehouse);
    void announce(const Device& device) const;

    void onDeviceList(const Value& answer);
    void onPersonDevice(const Value& answer);
    void onDeviceCreate(const Value& answer);
    void onDeviceUpdate(const Value& answer);
    void onDeviceDelete(const Value& answer);
    void onCreateIdle(const Value& answer);
    void onBindStatue(const Value& answer);
    void onRemoveStatue(const Value& answer);
    void onRefreshTime(const Value& answer);
    void onDeviceRepair(const Value& answer);

    void fitsNowhere();
    void cameBack(const std::string& id, const Value& answer);
    void wear();
    void gatherRepairs() const;
    std::int64_t now() const;

    Devices placed_;
    std::map<int, std::vector<std::string>> stored_;
    Comfort comfort_;
    // Where the last one was placed that led on to the next.
    std::optional<Tile> row_;
    // What the server said last, or nothing before it has.
    std::optional<std::int64_t> server_time_;

    engine::Registration ticker_, listening_;
};
