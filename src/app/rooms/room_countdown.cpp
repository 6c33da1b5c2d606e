// What happens to a room while builders work on it, and what the server answers to all that it asked for.
#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/dataModel/hospital_info.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/net_sock.h"
#include "app/rooms/constructs_mgr.h"
#include "app/rooms/room.h"
#include "app/rooms/room_dialog_target.h"
#include "app/rooms/worker.h"
#include "app/views/paying.h"
#include "app/views/send_once.h"
#include "app/views/windows.h"
#include "data/prices.h"

namespace {

constexpr float countdown_above = 24;

std::string text(int number) {
    return std::to_string(number);
}

}  // namespace

void Room::ask(std::string_view request, const Value& fields) {
    view_->showWaiting(true);
    net_sock::getInstance().send(request, fields);
}

// --- The next level

void Room::ReadyToUpgrade(const Price& agreed) {
    agreed_ = agreed;
    setTouches(false, false);
    sendOut(RoomStatus::upgrading);
}

void Room::IfPatientOut() {
    if (status_ == RoomStatus::moving) return pickUp(RoomStatus::moving);
    if (status_ != RoomStatus::upgrading || countdown_) return;
    // While everybody left, coins or builders went elsewhere: the player is asked again.
    if (costsMoreGems() || !worker::getInstance().begin(GetOfficeID(), CountdownKind::upgrade)) {
        backToWork();
        return ConstructsMgr::getInstance().upgrade(GetOfficeID());
    }
    agreeTo(agreed_);
    ask("build_upgrade", {{"bid", GetOfficeID()}, {"tp", text(type_)}, {"lv", text(GetRoomLevel())}});
}

// The server would take them by itself.
bool Room::costsMoreGems() const {
    const auto* const next = nextRoomLevel(type_, GetRoomLevel());
    return next && paidWith(HospitalInfo::getInstance().GetMoney(), {next->cost, 0}).gems > agreed_.gems;
}

// Nothing has come of the upgrade.
void Room::backToWork() {
    worker::getInstance().release(GetOfficeID());
    UpdateResp(RoomStatus::active);
}

// --- The countdown

void Room::StartCDProgressing(CountdownKind kind, int seconds) {
    if (countdown_) countdown_->remove();
    setTouches(true, false);
    const bool upgrade = kind == CountdownKind::upgrade;
    status_ = upgrade ? RoomStatus::upgrading : RoomStatus::building;
    auto& panel = MapMgr::getInstance().GetMap()->add<ConstructCD>(
        kind, seconds, type_, GetRoomLevel(), [this](ConstructCD::Command command) { heard(command); });
    panel.setPosition(view_->position() + engine::Point{0, view_->size().height + countdown_above});
    panel.setZ(over_map::in_hand);
    countdown_ = panel;
    view_->showScaffold(upgrade ? RoomView::Scaffold::upgrade : RoomView::Scaffold::build);
    showStaffSign();
}

void Room::UpdateCD(int seconds) {
    if (countdown_) countdown_->UpdateCD(seconds);
}

void Room::setCDPanelVisible(bool visible) {
    if (countdown_) countdown_->setPanelVisible(visible);
}

// The panel stays until the server has agreed.
void Room::heard(ConstructCD::Command command) {
    if (command == ConstructCD::Command::skip) return OnKillCD();
    const bool over = command == ConstructCD::Command::finished;
    // The question was open when the time was up: the room is asked for already.
    if (!over && GetCDTime() == 0) return;
    const std::string id = GetOfficeID(), type = text(type_);
    if (status_ == RoomStatus::upgrading) {
        if (over) return ask("build_upgrade_finished", {{"bid", id}, {"tp", type}});
        ask("build_upgrade_cancel", {{"bid", id}, {"tp", type}, {"lv", text(GetRoomLevel() + 1)}});
    } else {
        if (over) return ask("build_active", {{"id", id}});
        ask("build_remove", {{"id", id}, {"tp", type}});
    }
}

void Room::OnKillCD() {
    const bool upgrade = status_ == RoomStatus::upgrading;
    openWindow(DialogId::ACCELERATE,
               SpeedUpTarget{upgrade ? SpeedUpKind::upgrade : SpeedUpKind::build, GetOfficeID()});
}

void Room::KillCD() {
    if (!countdown_) return;
    const bool sent = status_ == RoomStatus::upgrading
                          ? trySendOnce("build_upgrade_cd", {{"bid", GetOfficeID()}, {"tp", text(type_)}})
                          : trySendOnce("build_killcd", place("px", "py"));
    if (sent) view_->showWaiting(true);
}

void Room::endCountdown() {
    if (countdown_) countdown_->remove();
    view_->showScaffold(RoomView::Scaffold::none);
    UpdateResp(RoomStatus::active);
}

// --- Answers

void Room::UpdateResp(std::optional<RoomStatus> status) {
    view_->showWaiting(false);
    wallpaper_before_ = 0;
    if (status) status_ = *status;
    if (status == RoomStatus::active) setTouches(true, false);
    showStaffSign();
}

void Room::refused() {
    view_->showWaiting(false);
    switch (status_) {
        case RoomStatus::upgrading:
            // Nothing runs yet: it was the start that was refused.
            if (!countdown_) backToWork();
            break;
        case RoomStatus::choosingDoorAgain:
        case RoomStatus::removing:
        case RoomStatus::storing:
            pickUp(held_as_);
            break;
        case RoomStatus::active:
            if (wallpaper_before_) view_->setWallpaper(wallpaper_before_);
            break;
        default:
            break;
    }
    wallpaper_before_ = 0;
}
