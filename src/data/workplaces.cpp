/*
 * Tells from a room's type, and mostly from its row, who belongs there and what is done there. A
 * type without a row employs nobody and treats nobody.
 */
#include "data/workplaces.h"

#include "data/rooms.h"

bool hasPlaceFor(int room_type, int profession) {
    constexpr int cleaner = 3;
    if (room_type == rest_room) return true;
    if (room_type == study_room) return profession != cleaner;
    const auto* const room = RoomTypeRow::get(room_type);
    // Without the test for 0, a room that employs 0 would match profession 0.
    return room && profession != 0 && room->employs == profession;
}

bool treatsPatients(int room_type) {
    const auto* const room = RoomTypeRow::get(room_type);
    return room && room->heal_money > 0;
}

bool makesCures(int room_type) {
    return treatsPatients(room_type) || room_type == rest_room;
}

int servesAs(int room_type) {
    return isReception(room_type) ? desk_room : room_type;
}
