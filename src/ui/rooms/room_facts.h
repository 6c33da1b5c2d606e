#pragma once

#include <string>

#include "app/rooms/room_view.h"
#include "data/rooms.h"
#include "engine/widgets/panel.h"

// What the upgrade window and the information tell of a room.

// The room itself, in the middle of its place.
void showRoom(engine::Panel& place, const RoomLook& look);

// A line for every value that the room has at the level `listed`: what it is now, and what the next level
// adds, if there is one.
void showAttributes(engine::Panel& column, const RoomLevelRow& listed, const RoomLevelRow& now,
                    const RoomLevelRow* next, const char* pattern = "attribute");
