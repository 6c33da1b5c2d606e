#pragma once

#include <map>
#include <string>

#include "hospital/devices.h"

// Which device of the map is which one of the simulation, in the manner of RoomLinks.
class DeviceLinks {
 public:
    void follow(hospital::Hospital& hospital);
    void clear() { devices_.clear(); }
    // Empty for one that has gone.
    std::string textOf(hospital::Id device) const;

 private:
    struct Linked {
        hospital::Id id;
        TileRect footprint;
    };
    std::map<std::string, Linked> devices_;
};
