#pragma once

#include <cstdint>
#include <map>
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

// A statue is never taken off the map, so whom it honours needn't be kept.
struct PackedDevice {
    std::string id;
    int type = 0;
    Tile start;
    std::int64_t worn_since = 0;
};

// A new layout travels in so many parts, one for each thing that was touched.
struct LayoutPart {
    int part = 1, parts = 1;
};

using PackedRooms = std::map<std::string, PackedRoom>;
using PackedDevices = std::map<std::string, PackedDevice>;

}  // namespace interfaces
