// What the server answers about a room. An answer doesn't say what it answers: the room is looked up by its
// id, and knows by its status what it had asked for. Answers that come twice find nothing left to do.
#include <utility>

#include "app/app.h"
#include "app/currency_report.h"
#include "app/records/first_words.h"
#include "app/rooms/builders.h"
#include "app/rooms/room_mgr.h"
#include "app/views/toast_tips.h"
#include "framework/log.h"
#include "net/interfaces.h"
#include "net/interfaces/advisor.h"
#include "net/interfaces/change_wallpaper.h"
#include "net/interfaces/tutorial.h"

namespace {

constexpr int refused_text = 600020, wallpaper_bought = 602750;
constexpr int room_finished = 905;

// The first rooms of some types lead the tutorial on.
int triggerOf(int room_type) {
    if (room_type > 94 && isReception(room_type)) return 1000;
    return room_type == 100 ? 1002 : room_type == 101 ? 1003 : room_type == 200 ? 1004 : 0;
}

// The advisor has words of its own for the first rooms of some types, even while the tutorial talks.
int firstWords(int room_type) {
    return room_type == 101 ? 928 : room_type == 200 ? 929 : 0;
}

// They are said once to each player. A game that doesn't know what was said, as on the player's new phone,
// still sees what stands there.
int wordsAbout(int room_type) {
    const int first = firstWords(room_type);
    const bool is_first = first && RoomMgr::getInstance().getRoomCountByType(room_type) == 1;
    return is_first && isSaidFirst(first) ? first : room_finished;
}

}  // namespace

// --- A new room

void RoomMgr::onBuildCreate(const Value& answer) {
    const std::string id = answer["id"].text();
    if (!new_ || !new_->getRoomId().empty() || find(id)) return;
    if (id.empty() || id == "-1") {
        dropNew();
        return toast(refused_text);
    }
    Room& room = *(building_[id] = std::move(new_));
    room.setRoomId(id);
    costs_[id] = answer["cost"].integer();
    room.updateResp();
    room.startCountdown(CountdownKind::build, answer["time"].whole());
    Builders::getInstance().isAt(id, CountdownKind::build);
    countRooms();
}

void RoomMgr::onBuildActive(const Value& answer) {
    const std::string id = answer["id"].text();
    // Too early: it asks again in a second.
    if (answer["state"].text() != "1" || !building_.contains(id)) return;
    built(id);
    builderFreed();
}

void RoomMgr::onBuildHurried(const Value& answer) {
    const std::string id = answer["id"].text();
    if (answer["state"].text() != "1") {
        waits_for_builder_ = nullptr;
        if (Room* const room = find(id)) room->refused();
        return;
    }
    if (!building_.contains(id)) return;
    built(id);
    builderFreed();
}

void RoomMgr::built(const std::string& room_id) {
    auto found = building_.extract(room_id);
    if (!found) return;
    Room& room = join(std::move(found.mapped()));
    room.endCountdown();
    Builders::getInstance().release(room_id);
    countRooms();
    announce(room.getRoomType());
    roomOpened(room.getRoomType());
}

// The tutorial goes on, or the advisor has a word about it.
void RoomMgr::announce(int room_type) {
    auto* const guide = Services::get<interfaces::Tutorial>();
    auto* const advisor = Services::get<interfaces::Advisor>();
    const int trigger = triggerOf(room_type);
    const bool leads_on = guide && trigger && !guide->isPast(trigger);
    if (leads_on) guide->reachStepOf(trigger);
    if (advisor && (!leads_on || firstWords(room_type)))
        advisor->add2Message(wordsAbout(room_type), room_type);
}

void RoomMgr::builderFreed() {
    if (const auto next = std::exchange(waits_for_builder_, nullptr)) next();
}

// --- Away

void RoomMgr::onBuildRemove(const Value& answer) {
    const std::string id = answer["id"].text();
    Room* const room = find(id);
    if (answer["state"].text() != "1") {
        if (room) room->refused();
        return;
    }
    if (auto cancelled = building_.extract(id)) {
        leave(std::move(cancelled.mapped()));
        Builders::getInstance().release(id);
        builderFreed();
    } else if (new_ && room == new_.get()) {
        stored_.erase(id);
        dropNew();
    } else {
        // Everybody left when it was lifted.
        lose(id);
    }
    countRooms();
}

// --- Moved, stored, papered

void RoomMgr::onBuildUpdate(const Value& answer) {
    if (answer["parts"].exists()) return layoutAnswered(answer["state"].text() == "1");
    const std::string id = answer["id"].text();
    const bool into_warehouse = answer["il"].text() == "1";
    Room* const room = find(id);
    if (answer["state"].text() != "1") {
        if (room) room->refused();
        return;
    }
    if (into_warehouse) {
        const int type = room ? room->getRoomType() : answer["tp"].whole();
        stored_[id] = {id, type, room ? room->getWallType() : 0};
        const auto then = room ? room->takeOnceStored() : nullptr;
        lose(id);
        countRooms();
        if (then) then();
        return;
    }
    // It stands there when the player comes home.
    if (!room && !app().isMyCity) return;
    if (!room) return logError("room " + id + " has moved, but is nowhere");
    if (room == new_.get()) {
        room->setRoomLevel(answer["lv"].whole());
        stored_.erase(id);
        join(std::move(new_));
        countRooms();
    }
    // New wallpaper says nothing of a place: the room may have been lifted since.
    const bool placed = answer["il"].exists();
    if (placed) MakingWay::getInstance().agreed(*this, id);
    if (!placed || room->getRoomStatus() != RoomStatus::choosingDoorAgain) return room->updateResp();
    room->updateResp(RoomStatus::active);
}

void RoomMgr::onBuyBuildWall(const Value& answer) {
    if (!answer["result"].exists()) return;
    const int wallpaper = answer["w_id"].whole();
    wallpapers_.push_back(wallpaper);
    if (auto* picker = Services::get<interfaces::ChangeWallpaper>()) picker->updateUICell(wallpaper);
    toast(wallpaper_bought);
    reportWallpaper(wallpaper);
}

// --- The next level

void RoomMgr::onBuildUpgrade(const Value& answer) {
    const std::string id = answer["bid"].text();
    Room* const room = find(id);
    if (!room) return;
    if (answer["ret"].text() != "0") return room->refused();
    Builders::getInstance().isAt(id, CountdownKind::upgrade);
    room->updateResp();
    room->startCountdown(CountdownKind::upgrade, answer["cd"].whole());
}

// True when the upgrade has just ended: then the builder is free.
bool RoomMgr::endUpgrade(const Value& answer) {
    Room* const room = find(answer["bid"].text());
    if (!room || room->getRoomStatus() != RoomStatus::upgrading) return false;
    if (answer["ret"].text() != "0") {
        room->refused();
        return false;
    }
    if (answer["lv"].exists()) room->setRoomLevel(answer["lv"].whole());
    room->endCountdown();
    // The next one is ordered already, and may have its builder.
    if (room->getRoomStatus() == RoomStatus::upgrading) return false;
    Builders::getInstance().release(room->getRoomId());
    roomsChanged();
    return true;
}

void RoomMgr::onBuildUpgradeFinished(const Value& answer) {
    if (endUpgrade(answer)) return builderFreed();
    if (const int left = answer["remain"].whole(); left > 0) updateCD(answer["bid"].text(), left);
}

void RoomMgr::onBuildUpgradeCountdown(const Value& answer) {
    if (endUpgrade(answer)) return builderFreed();
    waits_for_builder_ = nullptr;
}

void RoomMgr::onBuildUpgradeCancel(const Value& answer) {
    if (endUpgrade(answer)) builderFreed();
}
