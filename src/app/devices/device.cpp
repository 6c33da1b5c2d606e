/*
 * Carries a device through its states: picked up as new, from the warehouse or for a move, it is
 * in the hand until confirm, then waits for the server, and updateResp makes it placed. ask locks
 * the device against touches until updateResp opens it again, directly or by way of refused. In
 * the layout editor, where app().isModify is set, confirm asks no server and settles the device at
 * once. placing_ keeps the ground and the place, view_ leads to the picture.
 */
#include "app/devices/device.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/devices/balance_car.h"
#include "app/devices/device_mgr.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/placing/answer_tap.h"
#include "app/placing/hand.h"
#include "app/placing/warehouse.h"
#include "app/prices/paying.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/sound/sound_manager.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/map/placement.h"
#include "data/rooms.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "framework/log.h"

namespace {

constexpr int warehouse_full = 605036, does_not_fit = 630511, others_first = 630484, statue_stays = 631211;
constexpr float bounce = 1.2f;

}  // namespace

std::unique_ptr<Device> Device::make(int type, const std::string& statue) {
    const ObjectType* const object = ObjectType::get(type);
    // Balance cars pass without an img. The row and the map are tested here because row() and the
    // constructor use them unchecked.
    if (!object || (object->img.empty() && !isBalanceCar(type)) || !DeviceRow::get(type) ||
        !MapMgr::getInstance().getMap()) {
        logError("no device can be of type " + std::to_string(type));
        return nullptr;
    }
    return std::make_unique<Device>(engine::make<DeviceView>(*object, statue), *object, statue);
}

Device::Device(std::unique_ptr<DeviceView, engine::Retire> view, const ObjectType& type, std::string statue)
    : type_(type),
      statue_(std::move(statue)),
      view_(*view),
      placing_(*view, type.size, TileType::device, [this](bool fits) { tested(fits); }) {
    view->onTouch([this](const engine::Touch& touch) { return touched(touch); });
    view->pressed = [this](DeviceButton button) { pressed(button); };
    view->repairWanted = [this] {
        // The bubble acts only in the player's own hospital, outside the editor, and asks for the
        // repair of the whole group in to_repair_.
        if (app().isMyCity && !app().isModify && status_ == DeviceStatus::placed)
            DeviceMgr::getInstance().repair(to_repair_);
    };
    // The callbacks are set first, because the map takes over the picture here; view_ is only a
    // handle to it.
    MapMgr::getInstance().getMap()->adopt(std::move(view), over_map::in_hand);
}

void Device::leaveMap() {
    placing_.leaveGround();
    // Also called by the destructor, when the picture may be gone already.
    if (view_) view_->remove();
}

// --- Into the player's hand

void Device::create(bool need_gem, std::optional<Tile> start, bool another) {
    is_another_ = another;
    need_gem_ = need_gem;
    // The price is fixed now; confirm hands the same one to agreeTo.
    agreed_ = agreedPrice();
    pickUp(DeviceStatus::creating, start);
}

void Device::loadFromStorage(const std::string& id, std::optional<Tile> start) {
    id_ = id;
    pickUp(DeviceStatus::fromWarehouse, start);
}

bool Device::isOut() const {
    constexpr int is_on_the_move = 630953;
    const bool out = view_->balanceCar() && view_->balanceCar()->isOut();
    // Asking has an effect that the player sees, so touched asks last, when the tap would count
    // otherwise.
    if (out) toast(is_on_the_move);
    return out;
}

void Device::takeOut(const std::string& id, std::optional<Tile> start) {
    id_ = id;
    pickUp(DeviceStatus::moving, start);
}

// The layout editor lets the player have several things in the air.
void Device::lift() {
    if (isOut() || placing_.isShutIn()) return;
    if (!app().isModify && !Hand::getInstance().isFree()) return;
    if (app().isModify && RoomMgr::getInstance().isWaitingDoor()) return toast(others_first);
    if (app().isModify) DeviceMgr::getInstance().askForPacking(id_);
    Hand::getInstance().hidePanels();
    placing_.leaveGround();
    pickUp(DeviceStatus::moving, getDevicePos());
    DeviceMgr::getInstance().changed();
}

void Device::pickUp(DeviceStatus status, std::optional<Tile> start) {
    status_ = status;
    if (start) {
        placing_.standOn(*start);
    } else {
        placing_.standInView();
    }
    view_->setTouchEnabled(true);
    view_->setSwallowsTouches(true);
    // A device moved in the editor gets the panel for placing, as it can go back to the tray. The
    // statue can't be packed by touch and keeps the panel for moving.
    const bool stays = !app().isModify || type_.id == statue_device;
    view_->showPanel(status == DeviceStatus::moving && stays ? DevicePanel::moving
                     : status == DeviceStatus::fromWarehouse ? DevicePanel::from_warehouse
                     : is_another_                           ? DevicePanel::another
                                                             : DevicePanel::placing);
    if (is_another_) view_->setPrice(agreed_);
    // Only a moved device has an old place, to which refused brings it back.
    placing_.pickUp(status == DeviceStatus::moving ? start : std::nullopt);
}

bool Device::isBehindWalls() const {
    return std::ranges::any_of(RoomMgr::getInstance().getAllRooms(), [this](const auto& one) {
        // A desk has none.
        const Room& room = *one.second;
        return !isReception(room.getRoomType()) && hides(room.footprint(), placing_.here());
    });
}

void Device::tested(bool fits) {
    // Taken outweighs hidden. A place behind walls is marked but can still be confirmed, since the
    // button depends on fits alone.
    view_->showFit(!fits             ? DeviceView::Fit::taken
                   : isBehindWalls() ? DeviceView::Fit::hidden
                                     : DeviceView::Fit::free);
    view_->setButtonEnabled(DeviceButton::confirm, fits);
}

// --- On the ground

void Device::initInfo(const std::string& id, Tile start) {
    id_ = id;
    // Works from any state: the device leaves the hand if it was there, and updateResp sets it to
    // placed.
    letGo();
    standAt(start);
    updateResp();
}

// Whoever sits there gets up: whether a room finds a place is no matter of who rests just now.
bool Device::canMove() const {
    // One that waits for an answer may be about to be removed or stored, so it isn't moved
    // meanwhile.
    return status_ == DeviceStatus::placed && !awaits_answer_ && !view_->balanceCar();
}

void Device::takeAway() {
    placing_.leaveGround();
    // status_ stays placed, and the hidden picture is what tells stands() and tellPlace() that it
    // is away. standAt shows it again.
    view_->setVisible(false);
}

void Device::standAt(Tile start) {
    view_->setVisible(true);
    placing_.standOn(start);
    placing_.stand();
}

void Device::letGo() {
    placing_.letGo();
    view_->showFit(DeviceView::Fit::none);
    view_->showPanel(DevicePanel::none);
}

void Device::confirm() {
    if (!placing_.fits()) return toast(does_not_fit);
    if (app().isModify && RoomMgr::getInstance().isWaitingDoor()) return toast(others_first);
    letGo();
    placing_.stand();
    const auto [x, y] = getDevicePos();
    // In the editor nothing is sent here; updateInfo tells the server the place.
    if (app().isModify) {
        updateResp();
        return DeviceMgr::getInstance().putDown(type_.id, {x, y});
    }
    Value wish = {{"px", std::to_string(x)}, {"py", std::to_string(y)}};
    if (status_ == DeviceStatus::creating) {
        if (need_gem_) wish.set("t", true);
        agreeTo(agreed_);
        return ask("device_create", wish);
    }
    // "il" is "0" on the way out of the warehouse and "1" on the way in, as in store.
    if (status_ == DeviceStatus::fromWarehouse) wish.set("il", "0");
    ask("device_update", wish);
}

void Device::cancel() {
    app().isModify ? DeviceMgr::getInstance().pack(id_) : DeviceMgr::getInstance().dropNew();
}

void Device::updateInfo(interfaces::LayoutPart part) const {
    ServerLink::getInstance().send("device_update", {{"id", id_},
                                                     {"tp", std::to_string(type_.id)},
                                                     {"px", std::to_string(getDevicePos().x)},
                                                     {"py", std::to_string(getDevicePos().y)},
                                                     {"part", part.part},
                                                     {"parts", part.parts}});
}

void Device::tellPlace() const {
    // One that was taken away reports itself stored, without a place.
    if (!view_->visible())
        return ServerLink::getInstance().send("device_update",
                                              {{"id", id_}, {"tp", std::to_string(type_.id)}, {"il", "1"}});
    ServerLink::getInstance().send("device_update", {{"id", id_},
                                                     {"tp", std::to_string(type_.id)},
                                                     {"px", std::to_string(getDevicePos().x)},
                                                     {"py", std::to_string(getDevicePos().y)}});
}

void Device::ask(std::string_view request, Value fields) {
    // From here until updateResp the device takes no touches, so a tap on it can't send a second
    // request meanwhile.
    awaits_answer_ = true;
    view_->setTouchEnabled(false);
    view_->showWaiting(true);
    fields.set("tp", std::to_string(type_.id));
    // A new device has no id yet, so the field is left out.
    if (!id_.empty()) fields.set("id", id_);
    ServerLink::getInstance().send(request, fields);
}

// --- Touches

bool Device::touched(const engine::Touch& touch) {
    if (placing_.inHand()) {
        // placing_ gets the touch first; only if it returns true does the device go on to be
        // packed.
        if (!placing_.touched(touch)) return true;
        if (type_.id == statue_device) return toast(statue_stays), true;
        DeviceMgr::getInstance().pack(id_);
    } else if (touch.ended() && touch.tap && status_ == DeviceStatus::placed && app().isMyCity &&
               (app().isModify || Hand::getInstance().isFree()) && !isOut()) {
        SoundManager::getInstance().playSound(SoundId::room_tapped);
        answerTap(*view_, bounce,
                  [this] { app().isModify ? lift() : DeviceMgr::getInstance().showPanel(id_); });
    }
    return true;
}

void Device::setPatientStatus(bool taken) {
    // The panel closes too, or its buttons would stay open over a device in use.
    if (taken) setOperationPanelVisible(false);
    view_->setTouchEnabled(!taken);
}

void Device::setOperationPanelVisible(bool visible) {
    if (visible == panel_shown_) return;
    panel_shown_ = visible;
    // Opening or closing makes remove start again with its first tap; a call that changes nothing
    // returns before this.
    removal_.forget();
    view_->showPanel(visible ? DevicePanel::operation : DevicePanel::none);
    view_->setButtonEnabled(DeviceButton::remove, isRemovableDevice(type_.id));
    // Once it honours somebody, it stays so for as long as they work here.
    view_->setButtonEnabled(DeviceButton::honour, statue_.empty());
}

void Device::setStatue(const std::string& statue) {
    statue_ = statue;
    view_->showStatue(statue);
    view_->setButtonEnabled(DeviceButton::honour, statue.empty());
}

void Device::pressed(DeviceButton button) {
    auto& devices = DeviceMgr::getInstance();
    switch (button) {
        case DeviceButton::remove:
            return remove();
        case DeviceButton::honour:
            devices.hidePanel();
            return openWindow(DialogId::statue, id_);
        case DeviceButton::store:
            return store();
        case DeviceButton::move:
            return lift();
        case DeviceButton::confirm:
            return confirm();
        case DeviceButton::cancel:
        case DeviceButton::store_back:
            return cancel();
    }
}

// --- Away with it

// It takes two taps while the buttons are open.
void Device::remove() {
    if (isOut() || placing_.isShutIn()) return;
    constexpr int nothing_comes_back = 698150;
    // The first tap only warns. The second finds removal_ on and goes through to the request.
    if (!removal_.on()) return ToastTips::getInstance().addAboveTap(getlang(nothing_comes_back));
    DeviceMgr::getInstance().hidePanel();
    ask("device_delete", Value::table());
}

void Device::store() {
    if (isOut() || placing_.isShutIn()) return;
    // Tested before the request, so a full warehouse costs no trip to the server.
    if (!Warehouse::getInstance().hasSpaceForDevice(type_.id)) return toast(warehouse_full);
    DeviceMgr::getInstance().hidePanel();
    ask("device_update", {{"il", "1"}});
}

// --- Wear

bool Device::wearAt(std::int64_t now) {
    // The leading colons pick the free function, which the member of the same name would hide.
    const bool worn = ::isWorn(row(), since_, now);
    if (worn == worn_) return false;
    worn_ = worn;
    view_->showWorn(worn);
    return true;
}

void Device::askForRepair(std::vector<std::string> ids) {
    // The same ids in another order count as a new list.
    if (ids == to_repair_) return;
    to_repair_ = std::move(ids);
    view_->askForRepair(to_repair_.size());
}

// --- Answers

void Device::updateResp() {
    status_ = DeviceStatus::placed;
    awaits_answer_ = false;
    view_->showWaiting(false);
    view_->setTouchEnabled(true);
    // pickUp had turned this on; a placed device lets touches through again.
    view_->setSwallowsTouches(false);
    view_->takeRoot(placing_.here().start);
}

void Device::putBack() {
    // Once confirmed, it is no longer in the hand, and the server's answer decides instead.
    if (app().isModify || status_ != DeviceStatus::moving || !placing_.inHand()) return;
    letGo();
    refused();
    DeviceMgr::getInstance().changed();
}

void Device::refused() {
    // A refused removal or storing finds the status placed, so only the lock is lifted. A refused
    // move goes home first and takes up that ground again.
    if (status_ == DeviceStatus::moving) {
        placing_.goHome();
        placing_.stand();
    }
    updateResp();
}
