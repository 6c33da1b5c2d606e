/*
 * Collects the room types and professions the player has and hands them, with the hospital's
 * level, to missingForNextCure(), unless the hospital's present state rules the question out.
 */
#include "app/progress/given_up.h"

#include "app/dataModel/hospital_info.h"
#include "app/dataModel/staff_roster.h"
#include "app/life/on_show.h"
#include "app/progress/tutorial.h"
#include "app/rooms/room_mgr.h"

NextCure givenUp() {
    const auto& hospital = HospitalInfo::getInstance();
    if (!OnShow::getInstance().own() || hospital.getLevel() <= 1 || hospital.getCoins() <= 0 ||
        !Tutorial::getInstance().isOver())
        return {};
    std::set<int> rooms, professions;
    const auto& all = RoomMgr::getInstance();
    // Rooms under construction, and stored ones below, go into the same set as standing ones, so
    // none of these types counts as absent.
    for (const auto* const some : {&all.getAllRooms(), &all.underConstruction()}) {
        for (const auto& [id, room] : *some) rooms.insert(room->getRoomType());
    }
    for (const auto& [id, room] : all.getStoredBuildings()) rooms.insert(room.tp);
    for (const auto& [id, member] : StaffRoster::getInstance().getMembers())
        professions.insert(member.kind->tp);
    return missingForNextCure(hospital.getLevel(), rooms, professions);
}
