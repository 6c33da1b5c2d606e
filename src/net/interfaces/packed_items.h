#pragma once

#include <map>
#include <optional>
#include <string>

#include "data/map/tile.h"

namespace interfaces {

// What the layout editor keeps of a room or a device that is taken off the map: how it stood before.
enum class ItemType { room = 1, device = 2 };

struct PackedRoom {
    std::string id;
    int type = 0;
    Tile start;
    Side door = Side::none;  // the rescuer room has none
    int wallpaper = 0;
    int level = 0;
};

struct PackedDevice {
    std::string id;
    int type = 0;
    Tile start;
    std::string statue_id;
    // Only for those that wear out.
    std::optional<long long> worn_since;
    std::optional<int> state;
};

using PackedRooms = std::map<std::string, PackedRoom>;
using PackedDevices = std::map<std::string, PackedDevice>;

}  // namespace interfaces
