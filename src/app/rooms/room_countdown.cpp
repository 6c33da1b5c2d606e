// What happens to a room while builders work on it, and what the server answers to all that it asked for.
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/prices/paying.h"
#include "app/rooms/builders.h"
#include "app/rooms/room.h"
#include "app/rooms/room_dialog_target.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/sound/sound_manager.h"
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
    ServerLink::getInstance().send(request, fields);
}

// --- The next level

void Room::readyToUpgrade(const Price& agreed) {
    agreed_ = agreed;
    is_ordered_ = true;
    setTouches(false, false);
    // Whoever is inside has to come out first: one sees at once that it has begun.
    if (countdown_) countdown_->remove();
    CountdownPanel& panel = addPanel(
        CountdownKind::upgrade, upgradeTime(type_, getRoomLevel(), HospitalInfo::getInstance().getLevel()));
    panel.standStill();
    ordered_ = panel;
    view_->showWaiting(true);
    sendOut(RoomStatus::upgrading);
}

void Room::emptied() {
    if (status_ == RoomStatus::moving) {
        pickUp(RoomStatus::moving);
        if (once_stored_) store();
        if (status_ != RoomStatus::storing) once_stored_ = nullptr;
        return;
    }
    if (status_ != RoomStatus::upgrading || countdown_) return;
    // While everybody left, coins or builders went elsewhere: the player is asked again.
    if (costsMoreGems() || !Builders::getInstance().upgrade(getRoomId())) {
        backToWork();
        return RoomMgr::getInstance().upgrade(getRoomId());
    }
    agreeTo(agreed_);
    ask("build_upgrade", nextLevel());
}

Value Room::nextLevel() const {
    return {{"bid", getRoomId()}, {"tp", text(type_)}, {"lv", text(getRoomLevel())}};
}

// The server may be out of reach as well, and takes no more than was agreed to.
void Room::leftByPlayer() const {
    if (!is_ordered_) return;
    agreeTo(agreed_);
    ServerLink::getInstance().report("build_upgrade", nextLevel());
}

// The server would take them by itself.
bool Room::costsMoreGems() const {
    const auto* const next = roomUpgrade(type_, getRoomLevel(), HospitalInfo::getInstance().getLevel());
    return next && paidWith(HospitalInfo::getInstance().getCoins(), {next->cost, 0}).gems > agreed_.gems;
}

// Nothing has come of the upgrade.
void Room::backToWork() {
    is_ordered_ = false;
    if (ordered_) ordered_->remove();
    Builders::getInstance().release(getRoomId());
    updateResp(RoomStatus::active);
}

// --- The countdown

CountdownPanel& Room::addPanel(CountdownKind kind, int seconds) {
    auto& panel = MapMgr::getInstance().getMap()->add<CountdownPanel>(
        kind, seconds, type_, getRoomLevel(), [this](CountdownPanel::Command command) { heard(command); });
    hangOver(panel);
    panel.setZ(over_map::countdown);
    return panel;
}

void Room::hangOver(CountdownPanel& panel) const {
    const float above = view_->size().height + countdown_above;
    panel.setPosition(view_->position() + engine::Point{0, above});
    panel.hangOver(above);
}

void Room::startCountdown(CountdownKind kind, int seconds) {
    if (countdown_) countdown_->remove();
    if (ordered_) ordered_->remove();
    is_ordered_ = false;
    setTouches(true, false);
    const bool upgrade = kind == CountdownKind::upgrade;
    status_ = upgrade ? RoomStatus::upgrading : RoomStatus::building;
    countdown_ = addPanel(kind, seconds);
    SoundManager::getInstance().playSound(SoundId::building);
    view_->showScaffold(upgrade ? RoomView::Scaffold::upgrade : RoomView::Scaffold::build);
    showStaffSign();
}

void Room::updateCountdown(int seconds) {
    if (countdown_) countdown_->updateCountdown(seconds);
}

void Room::hideCountdownButtons() {
    if (countdown_) countdown_->setPanelVisible(false);
}

// The panel stays until the server has agreed.
void Room::heard(CountdownPanel::Command command) {
    if (command == CountdownPanel::Command::skip) return onHurry();
    const bool over = command == CountdownPanel::Command::finished;
    // The question was open when the time was up: the room is asked for already.
    if (!over && getSecondsLeft() == 0) return;
    const std::string id = getRoomId(), type = text(type_);
    if (status_ == RoomStatus::upgrading) {
        if (over) return ask("build_upgrade_finished", {{"bid", id}, {"tp", type}});
        ask("build_upgrade_cancel", {{"bid", id}, {"tp", type}, {"lv", text(getRoomLevel() + 1)}});
    } else {
        if (over) return ask("build_active", {{"id", id}});
        ask("build_remove", {{"id", id}, {"tp", type}});
    }
}

void Room::onHurry() {
    const bool upgrade = status_ == RoomStatus::upgrading;
    openWindow(DialogId::speed_up,
               SpeedUpTarget{upgrade ? SpeedUpKind::upgrade : SpeedUpKind::build, getRoomId()});
}

void Room::hurry() {
    const bool sent =
        countdown_ && (status_ == RoomStatus::upgrading
                           ? trySendOnce("build_upgrade_cd", {{"bid", getRoomId()}, {"tp", text(type_)}})
                           : trySendOnce("build_killcd", place("px", "py")));
    // Else what the builder was wanted for would begin when the time is up by itself, hours later.
    if (!sent) return RoomMgr::getInstance().forgetBuilder();
    view_->showWaiting(true);
}

void Room::endCountdown() {
    // The game asks every second whether it is over: the last answers come when the next level may be
    // ordered.
    if (is_ordered_) return;
    if (countdown_) countdown_->remove();
    SoundManager::getInstance().playSound(SoundId::room_ready, view_->toScreen({view_->size().width / 2, 0}));
    view_->showScaffold(RoomView::Scaffold::none);
    updateResp(RoomStatus::active);
}

// --- Answers

void Room::updateResp(std::optional<RoomStatus> status) {
    view_->showWaiting(false);
    wallpaper_before_ = 0;
    if (status) status_ = *status;
    if (status == RoomStatus::active) setTouches(true, false);
    showStaffSign();
}

void Room::refused() {
    once_stored_ = nullptr;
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
