/*
 * Reads the room manager and the running research into sets of room types, built afresh at each
 * call; rooms, unlike research, first go through servesAs(), so a variant counts as the type it
 * stands in for.
 */
#include "app/advisor/on_the_way.h"

#include "app/progress/research.h"
#include "app/rooms/room_mgr.h"
#include "data/progress.h"
#include "data/workplaces.h"

OnTheWay whatIsOnTheWay() {
    OnTheWay found;
    for (const auto& [id, room] : RoomMgr::getInstance().underConstruction())
        found.rooms.insert(servesAs(room->getRoomType()));
    if (const auto* const running = Research::getInstance().getLevel())
        found.research.insert(running->room_type);
    for (const auto& [id, room] : RoomMgr::getInstance().getStoredBuildings())
        found.stored.insert(servesAs(room.tp));
    return found;
}

std::set<int> whatOpensSoon() {
    constexpr int soon = 180;
    std::set<int> found;
    for (const auto& [id, room] : RoomMgr::getInstance().underConstruction()) {
        if (room->getSecondsLeft() <= soon) found.insert(servesAs(room->getRoomType()));
    }
    const auto& research = Research::getInstance();
    const auto* const running = research.getLevel();
    // Rooms and research share one set here, and exactly 180 seconds left still counts as soon.
    if (running && research.secondsLeft() <= soon) found.insert(running->room_type);
    return found;
}
