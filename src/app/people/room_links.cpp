/*
 * Keeps the simulation's rooms in step with those on the map and shows on the map which of them
 * lack staff. follow() compares the standing rooms with rooms_, the memory of what the simulation
 * was last told, and passes on what differs: a room placed, upgrading, moved, reopened or lost. It
 * also keeps the room names in OnShow, by which an id of the simulation leads back to a room.
 * showVacancies() and find() build on those pairs, so they reach a room only once follow() has
 * placed it.
 */
#include "app/people/room_links.h"

#include <algorithm>

#include "app/config/game_config.h"
#include "app/life/on_show.h"
#include "app/rooms/room_mgr.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/utils.h"
#include "engine/sprite.h"
#include "hospital/rooms.h"
#include "hospital/staffing.h"

namespace {

hospital::RoomPlan planOf(const Room& room) {
    return {.type = room.getRoomType(),
            .level = room.getRoomLevel(),
            .footprint = room.footprint(),
            .door = room.getRoomDoor(),
            .land = room.getLandblock(),
            .inside = GameConfig::getInstance().getRoomTemplate(room.getRoomType())};
}

// Tells the simulation when an upgrade ends and which level it reaches. While no countdown runs,
// the full upgrade time is counted from now, so each call moves the end on; with 600 seconds left
// it is now plus 600 seconds.
void tellWhenDone(hospital::Hospital& hospital, hospital::Id id, const Room& room) {
    hospital::Room* const inside = hospital.rooms.find(id);
    if (!inside) return;
    const int type = room.getRoomType(), level = room.getRoomLevel();
    // It begins when everybody is out.
    const int left =
        room.getSecondsLeft() ? room.getSecondsLeft() : upgradeTime(type, level, hospital.conditions.level);
    const auto* const reached = roomUpgrade(type, level, hospital.conditions.level);
    inside->upgraded_at = hospital.now + hospital::seconds(left);
    inside->upgraded_to = reached ? reached->level() : level;
}

// Above the sign of an empty room, where nobody stands before it.
void sayWhenBack(engine::Node& sign, hospital::Step rests) {
    constexpr int still_rests = 631271;
    constexpr const char* name = "still_rests";
    // The label is found again by its name, so repeated calls change its text instead of adding
    // another.
    auto* words = static_cast<engine::Label*>(sign.find(name));
    if (!words) {
        words = &sign.add<engine::Label>(
            "", engine::TextStyle{.size = 18, .color = {255, 255, 255, 255}, .outline = 3.5f});
        words->setName(name);
        words->setPosition({sign.size().width / 2, sign.size().height + 8});
    }
    words->setText(rests ? fillText(still_rests, formatTime(rests / hospital::seconds(1))) : "");
}

}  // namespace

void RoomLinks::follow(hospital::Hospital& hospital) {
    Names& names = OnShow::getInstance().rooms;
    const auto& standing = RoomMgr::getInstance().getAllRooms();
    // Gone rooms are handled first, while the link still holds the id by which the simulation and
    // the names know them.
    std::erase_if(rooms_, [&](const auto& linked) {
        if (standing.contains(linked.first)) return false;
        loseRoom(hospital, linked.second.id);
        names.forget(linked.second.id);
        return true;
    });
    for (const auto& [text, room] : standing) {
        const bool works = room->getRoomStatus() == RoomStatus::active;
        const auto known = rooms_.find(text);
        const Linked now{{}, room->footprint(), room->getRoomDoor(), room->getRoomLevel()};
        // The game may begin in the middle of an upgrade: the room is there, and whoever needs it waits.
        if (known == rooms_.end() && (works || room->getRoomStatus() == RoomStatus::upgrading)) {
            rooms_[text] = now;
            rooms_[text].id = placeRoom(hospital, planOf(*room));
            hospital.rooms.find(rooms_[text].id)->in_service = works;
            names.name(rooms_[text].id, text);
            continue;
        }
        // A room without a link has neither of the two statuses here, as the branch above has
        // taken both, so known is read only where it points to a link.
        if (room->getRoomStatus() == RoomStatus::upgrading) tellWhenDone(hospital, known->second.id, *room);
        if (!works) continue;
        Linked& was = known->second;
        const hospital::Room* const inside = hospital.rooms.find(was.id);
        const bool same = was.footprint == now.footprint && was.door == now.door && was.level == now.level;
        if (same && inside && inside->in_service) continue;
        // The new value carries an empty id, so the old one is saved across the assignment, or the
        // link would lose its room in the simulation.
        const hospital::Id id = was.id;
        was = now;
        was.id = id;
        // Nobody had to leave a room that has made way for another.
        const bool is_open = inside && inside->in_service;
        (is_open ? hospital::moveRoom : hospital::reopenRoom)(hospital, id, planOf(*room));
    }
}

void RoomLinks::showVacancies(const hospital::Hospital& hospital) const {
    const auto vacancies = hospital::vacancies(hospital);
    for (const auto& [text, linked] : rooms_) {
        Room* const room = RoomMgr::getInstance().find(text);
        const auto vacancy = std::ranges::find(vacancies, linked.id, &hospital::Vacancy::room);
        if (!room) continue;
        if (vacancy == vacancies.end()) {
            room->setVacant(false);
        } else {
            room->setVacant(true, OnShow::getInstance().textOf(vacancy->on_strike));
            if (engine::Node* const sign = room->view().find("staff_absent"))
                sayWhenBack(*sign, vacancy->rests);
        }
    }
}

Room* RoomLinks::find(hospital::Id room) {
    return RoomMgr::getInstance().find(OnShow::getInstance().rooms.textOf(room));
}
