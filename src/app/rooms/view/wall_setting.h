#pragma once

#include <string>

// Which pictures a wallpaper has for the floor, the walls and the doors of a room.
struct WallSetting {
    struct Pictures {
        std::string paper, sheet;
        // Frames of the sheet, each as large as the room's picture: the floor with the far walls, and the
        // near walls.
        std::string back, front;
        // The nine frames of a door, from open to closed, without their numbers.
        std::string far_door, near_door;
    };

    // The first wallpaper is plain, in the colour by which the room's type is known.
    static Pictures wallPicture(int wallpaper, const std::string& room_colour);
};
