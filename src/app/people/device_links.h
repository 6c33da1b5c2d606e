#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/registration.h"
#include "hospital/devices.h"

// Which device of the map is which one of the simulation, in the manner of RoomLinks.
class DeviceLinks {
 public:
    DeviceLinks();
    // Every frame, and it does little while nothing has changed.
    void follow(hospital::Hospital& hospital);
    void clear() {
        devices_.clear();
        changed_ = true;
    }

 private:
    struct Linked {
        hospital::Id id;
        TileRect footprint;
        // What it holds, if it is one that runs out.
        std::optional<int> energy;
        // Somebody sits on it.
        bool taken = false;
    };
    void link(hospital::Hospital& hospital);
    static void keepSeat(const hospital::Hospital& hospital, const std::string& text, Linked& seat);

    std::map<std::string, Linked> devices_;
    bool changed_ = true;
    engine::Registration listening_;
};
