// How a room comes to its place: lifted, dragged, confirmed, and given a door.
#include <algorithm>
#include <functional>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/controls/confirm_boxes.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/map/place_check.h"
#include "app/placing/hand.h"
#include "app/placing/making_way.h"
#include "app/placing/warehouse.h"
#include "app/prices/paying.h"
#include "app/rooms/builders.h"
#include "app/rooms/room.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/staff/lessons.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "data/map/doorways.h"
#include "data/map/plots.h"
#include "data/map/tiles.h"
#include "data/prices.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "hospital/rooms.h"

namespace {

// Ids of texts that getlang, toast and fillText look up.
constexpr int warehouse_full = 605036, others_first = 630484, choose_door = 640413;
// A room from the shop of an event pays nothing back.
constexpr int really_remove = 600016, remove_for_nothing = 697930, demolition = 600023;
constexpr double hint_seconds = 10, reminds_after = 20;

// An upgrade that was ordered before may have taken it while the player was placing a new room.
bool hasBuilder(RoomStatus status, std::function<void(Room&)> then) {
    // Only a room that does not exist yet needs an idle builder. Moving one or taking it out of
    // the warehouse passes straight through, even when all builders are at work.
    const bool is_new = status == RoomStatus::creating || status == RoomStatus::choosingDoorNew;
    if (!is_new || Builders::getInstance().getIdleNum()) return true;
    // The callback may run much later, so it looks up the room in the hand afresh and does nothing
    // if there is none.
    RoomMgr::getInstance().offerBuilder([then = std::move(then)] {
        if (Room* const room = RoomMgr::getInstance().carried()) then(*room);
    });
    // The caller has to stop here: `then` enters the same method again once a builder is idle.
    return false;
}

// Where there is none, others make way; and furniture does where the room would else stand before a line.
bool findPlace(const Room& room, Placing& placing) {
    if (!app().isModify) MakingWay::getInstance().clear(room.getRoomType(), placing.worthClearing());
    // The second try only makes sense after MakingWay has begun to move others, hence the order of
    // the terms. In the layout editor nothing makes way, so the first answer stands.
    return placing.standInView() ||
           (!app().isModify && MakingWay::getInstance().begin(room.getRoomType(), room.footprint().size) &&
            placing.standInView());
}

// Where it takes no place from other rooms; else where people are seen who wait before it.
Side bestDoor(const std::vector<Side>& sides, Tile start) {
    // In order of preference. The last entry is always among the sides, so the search below can't
    // fail, but the list must not be empty.
    const Side wishes[] = {doorOfPlot(start), Side::right, Side::front, sides.front()};
    // The order of the wishes decides, not that of the sides: with front and right on offer and
    // the plot's door on neither, right wins.
    return *std::ranges::find_first_of(wishes, sides);
}

}  // namespace

// --- Into the player's hand

bool Room::createNewRoom(bool need_gem) {
    // Both values are kept until onSelectDoor sends the request, because dragging and choosing a
    // door lie in between.
    need_gem_ = need_gem;
    agreed_ = agreedPrice();
    const bool fits = findPlace(*this, placing_);
    // The room goes into the hand even if it fits nowhere. The return value leaves it to the
    // caller to deal with that.
    pickUp(app().isModify ? RoomStatus::moving : RoomStatus::creating);
    return fits;
}

void Room::follow(const engine::Touch& touch) {
    placing_.follow(touch);
}

bool Room::loadFromStorage() {
    const bool fits = findPlace(*this, placing_);
    pickUp(RoomStatus::fromWarehouse);
    return fits;
}

// A refusal leaves the status at active, and storeWhenEmpty relies on that to tell whether the
// room was lifted.
void Room::lift() {
    if (status_ != RoomStatus::active || isLessonOn(getRoomId())) return;
    if (app().isModify && RoomMgr::getInstance().isWaitingDoor()) return toast(others_first);
    if (!placing_.isShutIn()) enabledMoving();
}

void Room::enabledMoving() {
    if (!app().isModify && !Hand::getInstance().isFree()) return;
    if (app().isModify) RoomMgr::getInstance().askForPacking(getRoomId());
    // Has to be noted before the room leaves the ground: putBack returns it to this tile and door,
    // and doorSides falls back on that door.
    home_ = {getRoomTile(), door_};
    leaveGround();
    setTouches(false, true);
    sendOut(RoomStatus::moving);
}

void Room::storeWhenEmpty(std::function<void()> then) {
    // Set before lifting, since sendOut calls emptied at once when nobody has to be sent out of
    // the room.
    once_stored_ = std::move(then);
    lift();
    if (status_ == RoomStatus::active) once_stored_ = nullptr;
}

bool Room::isMoving() const {
    // A new room doesn't count, nor does one from the warehouse while it is dragged. The latter
    // does once it waits for its door, as it has an id and putDown gives it choosingDoorAgain.
    switch (status_) {
        case RoomStatus::moving:
        case RoomStatus::choosingDoorAgain:
        case RoomStatus::storing:
        case RoomStatus::removing:
            return true;
        default:
            return false;
    }
}

void Room::sendOut(RoomStatus status) {
    RoomMgr::getInstance().hidePanel();
    status_ = status;
    showStaffSign();
    const OnShow& on_show = OnShow::getInstance();
    const hospital::Id inside = on_show.rooms.idOf(getRoomId());
    // In another hospital, or when the simulation doesn't know the room, there is nobody to wait
    // for.
    if (!on_show.own() || !inside) return emptied();
    RoomMgr::getInstance().roomCleared(getRoomId());
    // Nobody wants to wait with a room in the hand.
    status == RoomStatus::moving ? emptyRoom(*on_show.own(), inside) : removeRoom(*on_show.own(), inside);
}

void Room::pickUp(RoomStatus status) {
    // held_as_ outlives the choice of a door, which overwrites status_. Cancelling that choice
    // picks the room up again as what it was.
    status_ = held_as_ = status;
    leaveGround();
    view_->showWaiting(false);
    setTouches(true, true);
    show(status == RoomStatus::fromWarehouse               ? RoomPanel::from_warehouse
         : status == RoomStatus::moving && !app().isModify ? RoomPanel::lifted
                                                           : RoomPanel::placing);
    // Only a room lifted off the map has an old tile to pass on.
    placing_.pickUp(status == RoomStatus::moving && home_ ? std::optional(home_->start) : std::nullopt);
}

// From here on it can't be dragged any more.
void Room::letGo(RoomStatus status) {
    status_ = status;
    placing_.letGo();
    view_->showFit(RoomView::Fit::none);
    show(RoomPanel::none);
    setTouches(false, true);
}

// To the server it has never left.
void Room::putBack() {
    // Once the room waits for its door or for an answer it is no longer in the hand, and this does
    // nothing.
    if (app().isModify || status_ != RoomStatus::moving || !placing_.inHand()) return;
    letGo(RoomStatus::active);
    placing_.goHome();
    stand(home_->door);
    updateResp(RoomStatus::active);
}

// --- Over the map

void Room::tested(bool fits) {
    fits ? view_->showFit(RoomView::Fit::free) : view_->showFit(RoomView::Fit::taken, placing_.hindrance());
    view_->setButtonEnabled(RoomButton::confirm, fits);
}

void Room::onCheckOK() {
    if (app().isModify && RoomMgr::getInstance().isWaitingDoor()) return toast(others_first);
    // The place is checked first, so nobody is asked to pay for a builder while the room can't
    // stand there. After the offer the whole check runs again.
    if (placing_.fits() && hasBuilder(status_, [](Room& room) { room.onCheckOK(); })) chooseDoor();
}

void Room::onCheckNo() {
    // The doors are on the wrong sides there.
    if (choosesDoor()) {
        // The first cancel only takes back the place and returns the room to the hand. It takes
        // another one to give the room up.
        endOffer();
        return pickUp(held_as_);
    }
    auto& rooms = RoomMgr::getInstance();
    if (app().isModify) return rooms.pack(getRoomId());
    rooms.dropNew();
}

// --- Its door

std::vector<Side> Room::doorSides() const {
    const auto sides = doorSides(heldOver());
    // Back at its old place a room may keep the door it had, even if the rules for new doors leave
    // no side.
    return sides.empty() && home_ && placing_.isHome() ? std::vector{home_->door} : sides;
}

std::vector<Side> Room::doorSides(TileRect there) const {
    // The leading colons are needed: the member of the same name would hide the free function.
    return ::doorSides(Tiles::getInstance(), type_, there);
}

bool Room::choosesDoor() const {
    return status_ == RoomStatus::choosingDoorNew || status_ == RoomStatus::choosingDoorAgain;
}

int Room::request() const {
    constexpr int put_down = 600207, one_moment = 676940;
    if (choosesDoor()) return choose_door;
    return placing_.inHand() ? put_down : one_moment;
}

void Room::offerDoors(std::vector<Side> sides) {
    // The view gives the first door the largest sign, so the best one swaps places with whichever
    // is in front. From front and right, with right the best, comes right and front.
    std::ranges::iter_swap(sides.begin(), std::ranges::find(sides, bestDoor(sides, heldOver().start)));
    view_->offerDoors(sides);
    MapMgr::getInstance().bringIntoView(*view_);
    show(RoomPanel::doors);
}

void Room::endOffer() {
    // Stops the countdown of the hint too, or it could still choose a door after the offer is
    // over.
    door_hint_.end();
    view_->showDoorHint(Side::none);
    view_->offerDoors({});
    show(RoomPanel::none);
}

void Room::putDown() {
    // Without an id the server doesn't know the room yet, so it is new and will need a builder.
    letGo(getRoomId().empty() ? RoomStatus::choosingDoorNew : RoomStatus::choosingDoorAgain);
    // Nothing is built until then, and the player may have gone elsewhere.
    door_reminder_ = engine::scheduler().every(reminds_after, [this] {
        // The timer ends itself at the first tick after the choice is over.
        if (!choosesDoor()) return door_reminder_.end();
        if (!isOnScreen()) Hand::getInstance().showHeld();
    });
}

bool Room::isOnScreen() const {
    const engine::Size screen = engine::stage().size(), own = view_->size();
    // The middle of the picture decides: a room that is half visible may still count as off the
    // screen.
    const engine::Point middle = view_->toScreen({own.width / 2, own.height / 2});
    return engine::Rect{0, 0, screen.width, screen.height}.contains(middle);
}

void Room::onSelectDoor(Side side) {
    // The status is tested again on each call, because the hint and the builder's offer come here
    // with a delay.
    if (!choosesDoor() || !hasBuilder(status_, [side](Room& room) { room.onSelectDoor(side); })) return;
    endOffer();
    // Whoever has tapped elsewhere was asked for it once more.
    ToastTips::getInstance().cleanNow();
    // Something else may have been put there meanwhile.
    if (app().isModify && PlaceCheck::isBlocked(view_->position(), footprint().size)) return pickUp(held_as_);
    // Must come before place(), which reads the tile and the door for the request.
    stand(side);
    // Whatever made way is reported ahead of this room, which may stand on the ground it left.
    MakingWay::getInstance().tellServer();
    if (getRoomId().empty()) {
        status_ = RoomStatus::creating;
        Value wish = place("x", "y");
        if (need_gem_) wish.set("t", true);
        // The price is the one noted when the room was picked up, not one worked out now.
        agreeTo(agreed_);
        ask("build_create", wish);
    } else if (app().isModify) {
        updateResp(RoomStatus::active);
    } else {
        Value wish = place("px", "py");
        // "0" puts the room on the map, and store() sends "1" for the warehouse. So this one
        // request serves both a moved room and one that was stored.
        wish.set("il", "0");
        ask("build_update", wish);
    }
}

void Room::tellPlace() const {
    Value wish = place("px", "py");
    wish.set("il", "0");
    // Sent directly and not through ask(), with the room's status left as it is.
    ServerLink::getInstance().send("build_update", wish);
}

void Room::updateInfo(interfaces::LayoutPart part) const {
    Value wish = place("px", "py");
    // Says which part of the whole layout this message is.
    wish.set("part", part.part);
    wish.set("parts", part.parts);
    ServerLink::getInstance().send("build_update", wish);
}

Value Room::place(const char* x, const char* y) const {
    // All numbers travel as text: tile (12, 7) becomes "12" and "7" under the two keys given. Door
    // and id are left out when there is none, as for a room not yet built.
    Value place = {{"tp", std::to_string(type_)},
                   {x, std::to_string(getRoomTile().x)},
                   {y, std::to_string(getRoomTile().y)},
                   {"z", std::to_string(static_cast<int>(getLandblock()))}};
    if (getRoomDoor() != Side::none) place.set("dr", letterOf(getRoomDoor()));
    if (!getRoomId().empty()) place.set("id", getRoomId());
    return place;
}

// --- The tutorial's help

void Room::hintAtDoor() {
    // Clears an earlier hint first, so calling this twice leaves a single countdown.
    door_hint_.end();
    view_->showDoorHint(Side::none);
    const auto sides = doorSides();
    if (!choosesDoor() || sides.empty()) return;
    const Side side = bestDoor(sides, heldOver().start);
    view_->showDoorHint(side);
    // A finger that is on another door by then has its way.
    door_hint_ = engine::scheduler().once(hint_seconds, [this, side] {
        // After ten seconds it still waits until the picture is not being touched. If the player
        // has chosen by then, onSelectDoor finds the status changed and returns.
        engine::stage().onceUntouched(*view_, [this, side] { onSelectDoor(side); });
    });
}

// --- Away with it

void Room::askForRemoval() {
    const long long refund = demolitionRefund(type_).money;
    const std::string question = refund ? fillText(really_remove, getlang(row().name), formatNumber(refund))
                                        : fillText(remove_for_nothing, getlang(row().name));
    // Keeps the id and not the room, which may be gone or put down by the time the player answers.
    // Only one still in the hand is pulled down.
    const auto demolish = [id = getRoomId()] {
        Room* const room = RoomMgr::getInstance().find(id);
        if (room && room->placing_.inHand()) room->remove();
    };
    NoticeBox::show(engine::stage().scene(), question, std::string(getlang(demolition)), demolish, {},
                    ConfirmBox::red);
}

void Room::remove() {
    letGo(RoomStatus::removing);
    ask("build_remove", {{"id", getRoomId()}, {"tp", std::to_string(type_)}});
}

void Room::store() {
    // Checked before letting go, so that with a full warehouse the room stays in the hand and can
    // be placed elsewhere.
    if (Warehouse::getInstance().getRemainingSpace() <= 0) return toast(warehouse_full);
    letGo(RoomStatus::storing);
    ask("build_update", {{"id", getRoomId()}, {"il", "1"}});
}
