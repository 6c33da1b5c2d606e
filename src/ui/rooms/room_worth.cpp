/*
 * Puts into words what one more room of a type would teach, empty for unknown types and those that
 * employ nobody.
 */
#include "ui/rooms/room_worth.h"

#include "app/progress/better_rooms.h"
#include "data/rooms.h"
#include "ui/windows/figures.h"

std::string RoomWorth::ofAnother(int room_type) {
    const auto* const type = RoomTypeRow::get(room_type);
    const auto brought = type && type->employs ? broughtBy(anotherRoom(room_type)) : std::nullopt;
    return brought ? learnedText(brought->learned) : "";
}
