#pragma once

#include <string>
#include <vector>

#include "app/rooms/view/room_layer.h"
#include "app/rooms/view/wall_setting.h"
#include "data/map/tile.h"
#include "engine/sprite.h"

struct RoomPlan;

// The floor, the walls and the doors of a room, behind and in front of whatever stands in it.
class RoomWalls {
 public:
    // They are drawn in `body`, on both sides of what stands there on `furniture_z`.
    static constexpr int hung_z = 1, furniture_z = 2;

    RoomWalls(engine::Node& body, int room_type, const RoomPlan& plan, int wallpaper, int level);

    void setWallpaper(int wallpaper);
    void setLevel(int level);
    // Walls without a door are whole.
    void setDoors(const std::vector<Side>& sides);
    // The lamps over the doors are on while somebody is treated.
    void setLit(bool on);
    // The doors appear and fade, to show that they can be chosen.
    void pulse();
    // Somebody comes through: the doors open, and close again.
    void openDoor();

    // The middle of the doorway, in points of the room.
    engine::Point doorway(Side side) const;

 private:
    struct Door {
        Side side;
        engine::Sprite *leaves, *light;
    };
    const std::string& leavesOf(Side side) const;
    int offset(Side side) const;

    engine::Node& body_;
    const int room_type_;
    const RoomPlan& plan_;
    WallSetting::Pictures pictures_;
    int level_;
    engine::Sprite& back_;
    // What hangs on the far walls, what goes on over their doors, and the near walls.
    RoomLayer &hung_, &over_doors_, &front_, &on_corners_;
    std::vector<Door> doors_;
    bool lit_ = true;
};
