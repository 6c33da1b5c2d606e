/*
 * Ties a room's picture to its place on the ground, its door and its status. Touches and buttons
 * arrive through callbacks set in the constructor; they go to the placing while the room is in the
 * player's hand, and otherwise to its countdown, its panel or a window. Whatever puts the room
 * down ends in stand(), which claims the ground and the tiles before the door, and leaveGround()
 * frees both. The panels are opened and closed through RoomMgr, which calls back into the room to
 * show them.
 */
#include "app/rooms/room.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/placing/answer_tap.h"
#include "app/placing/hand.h"
#include "app/rooms/floor_plans.h"
#include "app/rooms/room_dialog_target.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/views/windows.h"
#include "data/map/doorways.h"
#include "data/map/placement.h"
#include "data/map/tiles.h"
#include "data/prices.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "net/interfaces.h"
#include "net/interfaces/change_wallpaper.h"
#include "net/interfaces/tutorial.h"

using engine::Registration;

namespace {

// Adds 1 on each tile, and ending the registration takes the same 1 off again. The rectangle is
// captured by value, so the right tiles are freed even if the room has moved since.
Registration takeDoorFront(TileRect front) {
    Tiles& ground = Tiles::getInstance();
    for (const Tile tile : front) ground.changeOfficeGates(tile, 1);
    return Registration([&ground, front] {
        for (const Tile tile : front) ground.changeOfficeGates(tile, -1);
    });
}

}  // namespace

Room::Room(RoomViewPtr view, Tile size)
    : type_(view->look().type),
      view_(*view),
      placing_(
          *view, size, TileType::room, [this](bool fits) { tested(fits); },
          // It needs a place for its door as well.
          [this](TileRect there) { return type_ == rescuer_room || !doorSides(there).empty(); },
          [this] { return FloorPlans::placesFor(type_); }) {
    view->onTouch([this](const engine::Touch& touch) { return touched(touch); });
    view->pressed = [this](RoomButton button) { pressed(button); };
    view->doorChosen = [this](Side side) { onSelectDoor(side); };
    // First whoever is there already, then somebody new.
    view->staffWanted = [this] {
        on_strike_.empty() ? openWindow(DialogId::recruit, row().employs, getRoomId())
                           : openWindow(DialogId::member, on_strike_);
    };
    // The button knows only its bed; showIcuStop() has noted which patient lies there.
    view->careStopped = [this](int bed) { RoomMgr::getInstance().careStopped(patients_in_care_[bed]); };
    // The map owns the picture from here on and the room keeps just a handle. The callbacks have
    // to be set before this, as the pointer is empty afterwards.
    MapMgr::getInstance().getMap()->adopt(std::move(view), over_map::in_hand);
}

// The destructor calls this too. The picture's callbacks hold the address of this room, so the
// picture must not outlive it.
void Room::leaveMap() {
    placing_.leaveGround();
    door_front_.end();
    door_hint_.end();
    door_reminder_.end();
    if (countdown_) countdown_->remove();
    if (ordered_) ordered_->remove();
    if (view_) view_->remove();
}

void Room::begin(const RoomRecord& record) {
    standAt(record.start, record.d);
    status_ = RoomStatus::active;
    setTouches(true, false);
    // Comes after the status is set, since the sign shows only on an active room.
    showStaffSign();
}

void Room::setRoomLevel(int level) {
    view_->setLevel(std::clamp(level, 0, RoomLevelRow::top_level));
}

Land Room::getLandblock() const {
    return TileMgr::getInstance().getLandAt(getRoomTile());
}

// --- Standing on the ground

void Room::stand(Side side) {
    // The tiles before the old door are given up first. The new ones are worked out from the
    // footprint, so the room must have its place by now. With Side::none, or for a kind that keeps
    // nothing free, none are taken.
    door_front_.end();
    placing_.stand();
    view_->setDoor(side);
    door_ = side;
    if (side != Side::none && keepsDoorFree())
        door_front_ = takeDoorFront(doorwayOf(type_, footprint(), side).front);
}

// Changes neither the status nor anything on the server, so a move can be shown before it is
// agreed. The panels come last because they hang over the new place.
void Room::standAt(Tile start, Side door) {
    placing_.standOn(start);
    stand(door);
    for (const auto& panel : {countdown_, ordered_}) {
        if (panel) hangOver(*panel);
    }
}

void Room::leaveGround() {
    placing_.leaveGround();
    door_front_.end();
}

// --- Touches

void Room::setTouches(bool taken, bool swallowed) {
    view_->setTouchEnabled(taken);
    view_->setSwallowsTouches(swallowed);
}

bool Room::touched(const engine::Touch& touch) {
    if (placing_.inHand()) {
        if (placing_.touched(touch)) RoomMgr::getInstance().pack(getRoomId());
    } else if (touch.ended() && touch.tap && (status_ == RoomStatus::active || countdown_)) {
        // A countdown goes before the room's own tap: while there is one, the tap goes to its
        // panel, and tapped() isn't called.
        if (!countdown_) return tapped(), true;
        engine::engine().pressed();
        countdown_->tapped();
    }
    return true;
}

void Room::bounce(float scale, std::function<void()> then) {
    answerTap(*view_, scale, std::move(then));
}

// --- The buttons around it

void Room::show(RoomPanel panel) {
    panel_ = panel;
    view_->showPanel(panel);
    // Half the price is lost with it: a newcomer may need that for the rooms of the tutorial.
    view_->setButtonEnabled(RoomButton::remove,
                            type_ != study_room && type_ != care_room && !interfaces::tutorialRuns());
}

// Then its buttons don't open either.
void Room::setAdditionalStatus(bool out_of_service) {
    additional_status_ = out_of_service;
    if (out_of_service && panel_ == RoomPanel::operation) RoomMgr::getInstance().hidePanel();
}

void Room::setOperationPanelVisible(bool visible) {
    // A request to hide closes only the operation panel. If the room shows another one by then,
    // that stays.
    if (!visible && panel_ != RoomPanel::operation) return;
    show(visible ? RoomPanel::operation : RoomPanel::none);
}

void Room::setLevelInfoVisible(bool visible) {
    // At the top level there is no next row and the room is never ready. If the next level unlocks
    // at 5 and the hospital is at 4, the level is still shown, but without the sign that it is
    // ready.
    const auto* const next = nextRoomLevel(type_, getRoomLevel());
    const bool ready =
        next && next->unlock <= HospitalInfo::getInstance().getLevel() && status_ == RoomStatus::active;
    // Nothing is upgraded while the hospital is rearranged.
    view_->showLevel(visible, ready && app().isMyCity && !app().isModify && type_ != rescuer_room);
}

void Room::pressed(RoomButton button) {
    auto& rooms = RoomMgr::getInstance();
    // The panel closes before the action runs, so one that the action opens isn't closed again.
    // Confirm leaves the panel to its own handler.
    if (button != RoomButton::confirm) rooms.hidePanel();
    switch (button) {
        case RoomButton::upgrade:
            return openWindowAbout(DialogId::room_upgrade);
        case RoomButton::info:
            return openWindowAbout(DialogId::room_info);
        case RoomButton::wallpaper:
            // Without the wallpaper service the button just closes the panel.
            if (auto* picker = Services::get<interfaces::ChangeWallpaper>())
                picker->begin(getRoomId(), getWallType());
            return;
        case RoomButton::move:
            return lift();
        case RoomButton::remove:
            return askForRemoval();
        case RoomButton::store:
            return store();
        case RoomButton::confirm:
            return onCheckOK();
        case RoomButton::cancel:
        case RoomButton::store_back:
            return onCheckNo();
    }
}

void Room::openWindowAbout(int dialog) const {
    // Only in the player's own hospital does the window get the room's id; elsewhere it has the
    // look to go by.
    openWindow(dialog, RoomDialogTarget{app().isMyCity ? getRoomId() : "", view_->look()});
}

void Room::openPanel() {
    if (app().isModify) return lift();
    // They would cover those of what the player is placing.
    if (Hand::getInstance().isFree()) RoomMgr::getInstance().showPanel(getRoomId());
}

// --- What others tell it

void Room::updateWalls(int wallpaper) {
    // The current wallpaper is read from the picture, so it must be kept before the next line
    // replaces it. The new one shows at once, ahead of the server's answer.
    wallpaper_before_ = getWallType();
    view_->setWallpaper(wallpaper);
    ask("build_update", {{"id", getRoomId()}, {"w", std::to_string(wallpaper)}});
}

void Room::setVacant(bool vacant, const std::string& on_strike) {
    vacant_ = vacant;
    on_strike_ = on_strike;
    showStaffSign();
}

void Room::showStaffSign() {
    // Depends on vacancy, status and layout mode, so whoever changes one of them has to call this
    // again.
    view_->showStaffAbsent(vacant_ && status_ == RoomStatus::active && !app().isModify);
    view_->lampsFollowWork(!app().isModify);
}

void Room::showIcuStop(int bed, const std::string& patient_id, bool shown) {
    patients_in_care_[bed] = patient_id;
    view_->showIcuStop(bed, shown);
}
