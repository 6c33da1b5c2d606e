#pragma once

#include <string>

#include "app/rooms/room_view.h"

// The room that a window is about: the first extra of ShowWindow for the upgrade window and the
// information. They show its picture with makeRoomView(look).
struct RoomDialogTarget {
    // Empty for a room of another player.
    std::string room_id;
    RoomLook look;
};

// The countdown that the speed-up window is about: its first extra.
enum class SpeedUpKind { upgrade = 1, build = 2, research = 3 };
struct SpeedUpTarget {
    SpeedUpKind kind = SpeedUpKind::build;
    // A room, or a research.
    std::string id;
};
