/*
 * Keeps the devices of the hospital on show in step with the server. Answers reach the handlers
 * that the constructor registers by name. A device on the map is owned by placed_, one in the
 * warehouse is only an id under its type in stored_, and one being bought or brought back waits in
 * new_ until the server agrees. A purchase, update or removal that is granted ends in
 * statistics(), which recounts the comfort and then emits changed. A granted purchase or return
 * can also put the next device of that type into the player's hand.
 */
#include "app/devices/device_mgr.h"

#include <algorithm>
#include <set>
#include <utility>

#include "app/app.h"
#include "app/events/bonus_days.h"
#include "app/hospital_info.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/prices/paying.h"
#include "app/records/first_words.h"
#include "app/server_link.h"
#include "app/views/toast_tips.h"
#include "data/map/tile_in.h"
#include "data/map/tiles.h"
#include "data/perks.h"
#include "data/prices.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/log.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

constexpr int refused_text = 600020;

// What the advisor says of the first device of a kind.
constexpr struct {
    DeviceKind kind;
    int talk;
} first_of_a_kind[] = {
    {DeviceKind::plant, 930}, {DeviceKind::heater, 932}, {DeviceKind::seat, 933}, {DeviceKind::drinks, 931}};

// The start stays empty when the coordinates give no tile. A device in the warehouse needs none,
// and place() turns down any other record without it.
DeviceRecord readRecord(const Value& record) {
    DeviceRecord device{.tp = record["tp"].whole(),
                        .stored = record["il"].text() == "1",
                        .time = record["time"].integer(),
                        .statue_id = record["statue_id"].text()};
    if (const auto start = tileIn(record["x"], record["y"])) device.start = *start;
    return device;
}

}  // namespace

DeviceMgr::DeviceMgr() {
    listening_ = ServerMessages::getInstance().listen(
        *this, {
                   {"device_list_resp", &DeviceMgr::onDeviceList},
                   {"get_person_device_resp", &DeviceMgr::onPersonDevice},
                   {"device_create_resp", &DeviceMgr::onDeviceCreate},
                   {"device_update_resp", &DeviceMgr::onDeviceUpdate},
                   {"device_delete_resp", &DeviceMgr::onDeviceDelete},
                   {"create_idle_resp", &DeviceMgr::onCreateIdle},
                   {"bind_statue_resp", &DeviceMgr::onBindStatue},
                   {"remove_statue_resp", &DeviceMgr::onRemoveStatue},
                   {"refresh_time_resp", &DeviceMgr::onRefreshTime},
                   {"device_repair_resp", &DeviceMgr::onDeviceRepair},
               });
}

// --- Loading

void DeviceMgr::begin() {
    // Dropped before the request goes out, so that the time of an earlier hospital can't pass for
    // the new answer.
    server_time_.reset();
    ServerLink::getInstance().send("refresh_time");
}

void DeviceMgr::requestOthersDeviceList(const std::string& player_id) {
    ServerLink::getInstance().send("get_person_device", {{"ppid", player_id}});
}

void DeviceMgr::clean() {
    ticker_.end();
    dropNew();
    // The exchange empties placed_ before the first device leaves, so whatever leave() sets off
    // finds no half-cleared map through find().
    for (auto& [id, device] : std::exchange(placed_, {})) leave(std::move(device));
    stored_.clear();
    panel_shown_.clear();
    row_.reset();
    server_time_.reset();
    comfort_ = {};
    changed();
}

// A list that comes after the player has gone to another hospital is too late.
void DeviceMgr::onDeviceList(const Value& answer) {
    if (app().isMyCity) load(unserialize(answer["dl"]));
}

// The counterpart for visits: a list that arrives when the player is home again is dropped.
void DeviceMgr::onPersonDevice(const Value& answer) {
    if (!app().isMyCity) load(unserialize(answer["rs"]));
}

// A record of an unknown type goes to place() even if it is stored, and ends there as a line in
// the log.
void DeviceMgr::load(const Value& list) {
    for (const auto& [id, fields] : list) {
        const DeviceRecord record = readRecord(fields);
        if (record.stored && ObjectType::get(record.tp)) {
            // stored() takes a device with this id off the map, so an id that already stands there
            // is left alone.
            if (!placed_.contains(id.text())) stored(id.text(), record.tp);
        } else {
            place(id.text(), record);
        }
    }
    wear();
}

bool DeviceMgr::isFree(TileRect footprint) {
    for (const Tile tile : footprint) {
        if (!isOpenFloor(Tiles::getInstance().getTileType(tile))) return false;
    }
    return true;
}

// The first record of an id wins; a repeated one changes nothing.
void DeviceMgr::place(const std::string& id, const DeviceRecord& record) {
    if (placed_.contains(id)) return;
    const ObjectType* const type = ObjectType::get(record.tp);
    // The order of the tests matters: the type and the start are used for the footprint only after
    // both are known to exist.
    if (!type || !record.start || !isFree({*record.start, type->size}))
        return logError("device " + id + " of type " + std::to_string(record.tp) + " can't stand there");
    auto device = Device::make(record.tp, record.statue_id);
    if (!device) return;
    device->setTime(record.time);
    device->initInfo(id, *record.start);
    // Entered only once the device is made, because the loops over placed_ use the pointers
    // without testing them.
    placed_[id] = std::move(device);
}

// --- Which devices there are

Device* DeviceMgr::find(const std::string& id) const {
    const auto found = placed_.find(id);
    return found == placed_.end() ? nullptr : found->second.get();
}

// Counts afresh from placed_ instead of adjusting the last result. The signal comes last, so that
// listeners who read comfort() get the new one.
void DeviceMgr::statistics() {
    std::vector<PlacedDevice> devices;
    for (const auto& [id, device] : placed_) devices.push_back({device->getDeviceType(), device->isWorn()});
    comfort_ = comfortOf(devices);
    gatherRepairs();
    changed();
}

// --- What the player does

bool DeviceMgr::isPlacing() const {
    return held() != nullptr;
}

// Each device is asked about storing by itself, so the answers don't add up: with one place left,
// a plant and a heater may both say yes, while canStore() refuses the two together.
std::vector<DeviceMgr::Movable> DeviceMgr::whoCanMove() const {
    std::vector<Movable> all;
    for (const auto& [id, device] : placed_) {
        if (device->canMove())
            all.push_back({id, {.footprint = device->footprint(), .can_be_stored = canStore({id})}});
    }
    return all;
}

// The id has to stand on the map, as those from whoCanMove() do, since find() gives null for
// others. The same goes for tellPlace(), takeAway() and canStore().
void DeviceMgr::standAt(const std::string& id, Tile start, Side) {
    find(id)->standAt(start);
    changed();
}

void DeviceMgr::tellPlace(const std::string& id) const {
    find(id)->tellPlace();
}

void DeviceMgr::takeAway(const std::string& id) {
    find(id)->takeAway();
    changed();
}

// All of a type take one place together, and statues stay.
bool DeviceMgr::canStore(const std::vector<std::string>& ids) const {
    std::set<int> new_types;
    for (const std::string& id : ids) new_types.insert(find(id)->getDeviceType());
    // Types that already have a place cost nothing more. Three seats of one type and a heater,
    // with such a seat stored already, leave one new type, so one free place is enough.
    std::erase_if(new_types, [this](int type) { return isDeviceStored(type); });
    return !new_types.contains(statue_device) &&
           static_cast<int>(new_types.size()) <= Warehouse::getInstance().getRemainingSpace();
}

// A device in new_ counts as held until its answer is here, so only those in placed_ have to be
// asked whether they still wait.
bool DeviceMgr::isSettled() const {
    return !isPlacing() &&
           std::ranges::none_of(placed_, [](const auto& entry) { return entry.second->awaitsAnswer(); });
}

// A device in new_ isn't in placed_ yet and comes first; otherwise it is the one that is being
// moved on the map.
const Device* DeviceMgr::heldDevice() const {
    if (new_) return new_.get();
    for (const auto& [id, device] : placed_) {
        if (device->getDeviceStatus() == DeviceStatus::moving) return device.get();
    }
    return nullptr;
}

const engine::Node* DeviceMgr::held() const {
    const Device* const device = heldDevice();
    return device ? &device->view() : nullptr;
}

int DeviceMgr::request() const {
    constexpr int one_moment = 676940;
    const Device* const device = heldDevice();
    return device && device->awaitsAnswer() ? one_moment : Hand::Owner::request();
}

// Goes to all devices on the map, not just the one that is being moved. A device in new_ isn't
// touched; dropNew() is for that.
void DeviceMgr::putBack() {
    for (const auto& [id, device] : placed_) device->putBack();
}

void DeviceMgr::addItem(int type, bool need_gem, std::optional<Tile> start, bool another) {
    if (!app().isMyCity || !Hand::getInstance().isFree()) return;
    Hand::getInstance().hidePanels();
    new_ = Device::make(type);
    if (!new_) return;
    new_->create(need_gem, start, another);
    // Without a given start, a device that doesn't fit is given up at once. With one it stays in
    // the hand even where it doesn't fit, and the player can move it on.
    if (!start && !new_->fits()) fitsNowhere();
}

void DeviceMgr::fitsNowhere() {
    // Read first, because dropNew() lets go of the device that knows the name.
    const int name = new_->row().name;
    dropNew();
    offerToMakeRoom(name);
}

void DeviceMgr::loadFromStorage(int type, std::optional<Tile> start) {
    const auto same = stored_.find(type);
    if (same == stored_.end() || !app().isMyCity || !Hand::getInstance().isFree()) return;
    Hand::getInstance().hidePanels();
    new_ = Device::make(type);
    if (!new_) return;
    // The id stays in stored_ until cameBack() hears that the server agrees, so a refusal leaves
    // the warehouse as it was.
    new_->loadFromStorage(same->second.back(), start);
    if (!start && !new_->fits()) fitsNowhere();
}

void DeviceMgr::dropNew() {
    Things::dropNew();
    row_.reset();
}

void DeviceMgr::endRow() {
    // Once the server has been asked, the device has to stay: the answer looks for it in new_.
    if (new_ && new_->isAnother() && !new_->awaitsAnswer()) dropNew();
}

void DeviceMgr::showPanel(const std::string& id) {
    Device* const device = find(id);
    if (!device || device->getDeviceStatus() != DeviceStatus::placed) return;
    openPanel(id);
}

// Whoever furnishes a hall wants more than one: the next is offered beside the last.
void DeviceMgr::offerNext(int type, Tile placed, bool from_warehouse) {
    // Two tiles are handed on: where this device stands and, if it followed another in the row,
    // where that one stands. After devices at A and B, `placed` is B and row_ is A.
    const auto next = nextInRow(Tiles::getInstance(), type, placed, row_);
    from_warehouse ? loadFromStorage(type, next) : addItem(type, false, next, true);
    // Without a next tile the device is still offered, but with no start, and the row is over.
    row_ = next ? std::optional(placed) : std::nullopt;
}

// --- What the server answers

void DeviceMgr::onDeviceCreate(const Value& answer) {
    // The id is new to the game, so the answer can't be looked up by it and is taken to be about
    // the device in new_.
    if (!new_) return logError("a device was bought that nobody holds");
    const std::string id = answer["id"].text();
    if (answer["state"].text() != "1" || id.empty()) {
        dropNew();
        return toast(refused_text);
    }
    // This empties new_, which offerNext() fills again further down. The reference stays good,
    // since only the pointer to the device has moved.
    Device& device = *(placed_[id] = std::move(new_));
    device.setDeviceID(id);
    device.setTime(now());
    device.updateResp();
    announce(device);
    statistics();
    auto& hospital = HospitalInfo::getInstance();
    // The next one is offered only if it can be paid in full, without gems in place of missing
    // coins. With 250 coins and a price of 300, nothing more is offered.
    const Price price = priceOf(device.row());
    if (price.money > hospital.getCoins() || price.gems > hospital.getGems() || !leavesEnough(price.money))
        return;
    // For as much as the last.
    agreeTo(device.agreed());
    offerNext(device.getDeviceType(), device.getDevicePos(), false);
}

Price DeviceMgr::priceOf(const DeviceRow& device) {
    return priceIn(device.item, device.need_money, BonusDays::getInstance().rate(perk::device_price));
}

// A game that doesn't know what was said, as on the player's new phone, still sees what stands there.
void DeviceMgr::announce(const Device& device) const {
    const DeviceKind its_kind = device.getDeviceExType();
    const auto is_alike = [its_kind](const auto& one) { return one.second->getDeviceExType() == its_kind; };
    // The device is already in placed_ and counts itself, so a count of 1 means the first. Kinds
    // are compared, not types: a second plant of another type makes it 2, and nothing is said.
    if (std::ranges::count_if(placed_, is_alike) > 1) return;
    for (const auto& [kind, talk] : first_of_a_kind) {
        if (kind == its_kind && isSaidFirst(talk)) firstOfItsKind(talk);
    }
}

// One message answers several requests. With `parts` it is about a whole layout and goes to the
// editor's signal alone. Otherwise `il` tells that the device is now in the warehouse, a match
// with new_ that it comes out of there, and an id in placed_ that it was moved.
void DeviceMgr::onDeviceUpdate(const Value& answer) {
    if (answer["parts"].exists()) return layoutAnswered(answer["state"].text() == "1");
    const std::string id = answer["id"].text();
    // A device from the warehouse has its id already while it is held; one being bought gets it
    // only in onDeviceCreate().
    const bool back = new_ && new_->getDeviceId() == id;
    if (answer["state"].text() != "1") {
        if (back) dropNew();
        if (Device* const device = find(id)) device->refused();
        changed();
        return toast(refused_text);
    }
    if (answer["il"].text() == "1") {
        stored(id, answer["tp"].whole());
    } else if (back) {
        cameBack(id, answer);
    } else if (Device* const device = find(id)) {
        MakingWay::getInstance().agreed(*this, id);
        device->updateResp();
    }
    statistics();
}

void DeviceMgr::stored(const std::string& id, int type) {
    // For an id that doesn't stand on the map, as when a list is loaded, extract() gives an empty
    // handle and nothing leaves.
    if (auto device = placed_.extract(id)) leave(std::move(device.mapped()));
    // A newer server may keep what this game doesn't know.
    if (!DeviceRow::get(type)) return;
    auto& same = stored_[type];
    // An id is kept once, however often the server names it.
    if (std::ranges::count(same, id) == 0) same.push_back(id);
}

void DeviceMgr::cameBack(const std::string& id, const Value& answer) {
    Device& device = *(placed_[id] = std::move(new_));
    const int type = device.getDeviceType();
    // Has to happen before offerNext(), as loadFromStorage() would otherwise take the same id from
    // the end of the list again.
    std::erase(stored_[type], id);
    // No empty list may stay: isDeviceStored() and placesTaken() go by the keys, and
    // loadFromStorage() takes the last id untested. With ids 7 and 8 stored, 8 comes out first,
    // then 7 is offered, and after it the key goes and the row ends.
    if (stored_[type].empty()) stored_.erase(type);
    device.setTime(answer["rm"].integer());
    device.updateResp();
    device.wearAt(now());
    if (stored_.contains(type)) offerNext(type, device.getDevicePos(), true);
}

void DeviceMgr::onDeviceDelete(const Value& answer) {
    const std::string id = answer["id"].text();
    if (answer["state"].text() != "1") {
        if (Device* const device = find(id)) device->refused();
        return;
    }
    // An id that is already gone does no harm: nothing leaves, and only the recount follows.
    if (auto device = placed_.extract(id)) leave(std::move(device.mapped()));
    statistics();
}

// --- Statues

void DeviceMgr::onBindStatue(const Value& answer) {
    Device* const device = find(answer["id"].text());
    if (answer["ret"].text() != "1" || !device) return toast(refused_text);
    device->setStatue(answer["statue_id"].text());
}

// Whom it honoured has left the hospital.
void DeviceMgr::onRemoveStatue(const Value& answer) {
    Device* const device = find(answer["id"].text());
    if (answer["ret"].text() == "1" && device) device->setStatue("");
}

// The device goes straight into the warehouse without having stood on the map. An empty id or "-1"
// brings none.
void DeviceMgr::onCreateIdle(const Value& answer) {
    const std::string id = answer["id"].text();
    if (!id.empty() && id != "-1") stored(id, answer["tp"].whole());
}
