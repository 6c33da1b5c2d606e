#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "app/devices/device_view.h"
#include "app/placing/placing.h"
#include "app/views/second_tap.h"
#include "data/device_types.h"
#include "data/map/tile.h"
#include "data/prices.h"
#include "framework/value.h"
#include "net/interfaces/packed_items.h"

// What the server tells of a device, in the list of a whole hospital.
struct DeviceRecord {
    int tp = 0;
    std::optional<Tile> start;
    bool stored = false;
    // When its wear began, by the server's clock.
    std::int64_t time = 0;
    std::string statue_id;
};

// By the numbers under which the simulation knows them: it uses only what is placed.
enum class DeviceStatus { creating = 0, moving = 1, placed = 2, fromWarehouse = 5 };

// A device on the map: its place, its wear, and the picture that shows both. It sends its own requests; the
// answers come through DeviceMgr, which owns all devices and finds them by their ids.
class Device {
 public:
    // Null, with a line in the log, for a type that nobody can place. It is on the map at once.
    static std::unique_ptr<Device> make(int type, const std::string& statue = {});
    Device(std::unique_ptr<DeviceView, engine::Retire> view, const ObjectType& type, std::string statue);
    ~Device() { leaveMap(); }
    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;

    // --- How it comes to its place: `start` is where it is offered, or the middle of the screen.

    // Out of the build menu. `need_gem`: gems take the place of what is missing in money.
    // `another`: the player has just bought one like it.
    void create(bool need_gem, std::optional<Tile> start, bool another = false);
    // To what the player has agreed for it.
    const Price& agreed() const { return agreed_; }
    void loadFromStorage(const std::string& id, std::optional<Tile> start);
    // Where it is now. What is new doesn't when there is no place for it at all.
    bool fits() { return placing_.fits(); }
    // The finger holds it from now on.
    void follow(const engine::Touch& touch) { placing_.follow(touch); }
    // As the server says that it stands.
    void initInfo(const std::string& id, Tile start);
    // Frees the ground and takes the picture away.
    void leaveMap();

    // --- In the layout editor.

    // Out of the tray.
    void takeOut(const std::string& id, std::optional<Tile> start);
    // Frees the ground, until initInfo puts it back.
    void leaveGround() { placing_.leaveGround(); }
    // Tells the server where it has been put.
    void updateInfo(interfaces::LayoutPart part) const;

    // --- When it makes way for a room.

    bool canMove() const;
    void standAt(Tile start);
    void takeAway();
    // Neither in the player's hand nor taken away: it serves patients.
    bool stands() const { return status_ == DeviceStatus::placed && view_->visible(); }
    // Or that it is in the warehouse.
    void tellPlace() const;

    // --- What it is.

    const std::string& getDeviceId() const { return id_; }
    void setDeviceID(const std::string& id) { id_ = id; }
    int getDeviceType() const { return type_.id; }
    const DeviceRow& row() const { return *DeviceRow::get(type_.id); }
    DeviceKind getDeviceExType() const { return row().kind(); }
    DeviceStatus getDeviceStatus() const { return status_; }
    DeviceView& view() const { return *view_; }
    // The picture of the member of staff whom a statue honours, or empty.
    const std::string& statue() const { return statue_; }
    void setStatue(const std::string& statue);

    // --- Where it is.

    Tile getDevicePos() const { return footprint().start; }
    TileRect footprint() const { return placing_.footprint(); }

    // --- Wear.

    std::int64_t getTime() const { return since_; }
    void setTime(std::int64_t since) { since_ = since; }
    bool isWorn() const { return worn_; }
    // What the server's time makes of it. True when that is new.
    bool wearAt(std::int64_t now);
    // A bubble over it asks for the repair of these, itself among them; without any there is none.
    void askForRepair(std::vector<std::string> ids);

    // --- With everybody else.

    // While a patient sits on it, the player can't touch it.
    void setPatientStatus(bool taken);
    void setOperationPanelVisible(bool visible);

    // --- What the server answered.

    bool awaitsAnswer() const { return awaits_answer_; }
    bool isAnother() const { return is_another_; }
    void updateResp();
    // It is where it was before the player asked.
    void refused();
    // The same for one that is in the hand.
    void putBack();

 private:
    bool touched(const engine::Touch& touch);
    void pressed(DeviceButton button);
    void pickUp(DeviceStatus status, std::optional<Tile> start);
    void tested(bool fits);
    bool isBehindWalls() const;

    // A balance car that is on the move stays what it is; the player is told so.
    bool isOut() const;
    void lift();
    void letGo();
    void confirm();
    void cancel();
    void remove();
    void store();
    void ask(std::string_view request, Value fields);

    const ObjectType& type_;
    std::string id_, statue_;
    engine::Handle<DeviceView> view_;
    Placing placing_;
    DeviceStatus status_ = DeviceStatus::creating;
    Price agreed_;
    bool is_another_ = false, need_gem_ = false, panel_shown_ = false, awaits_answer_ = false;
    SecondTap removal_;

    std::int64_t since_ = 0;
    bool worn_ = false;
    std::vector<std::string> to_repair_;
};
