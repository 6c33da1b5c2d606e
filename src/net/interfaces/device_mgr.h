#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/map/tile.h"
#include "net/interfaces/packed_items.h"

namespace interfaces {

struct DeviceStatistics {
    int facility_value = 0;
    int plants = 0;
    int air = 0;
    int broken = 0;
};

// The devices and decorations of the hospital on show.
class DeviceMgr {
 public:
    // Asks for a device that lies idle in the warehouse, and places one from there.
    virtual void createIdleDevice(int type) = 0;
    virtual void loadFromStorage(int type, const std::vector<std::string>& device_ids,
                                 std::optional<Tile> start) = 0;
    // Makes the working device nearest to a tile break down; false when there is none.
    virtual bool breakOne(Tile tile, int radius) = 0;
    virtual DeviceStatistics statistics() = 0;
    virtual void enabledticker(bool enabled) = 0;
    // A device is being placed: meanwhile no room is.
    virtual bool isPlacing() = 0;
    // Closes the buttons that a tapped device has around it.
    virtual void hidePanel() = 0;
    virtual void setPosCached(const std::string& device_id, Tile start, bool clear) = 0;

    // What the layout editor needs, as for rooms.
    virtual bool isready() = 0;
    virtual bool ismoving() = 0;
    virtual void pack(const std::string& device_id) = 0;
    virtual void pack() = 0;
    virtual bool packinfo(const std::string& device_id) = 0;
    virtual void preplace(const PackedDevice& device) = 0;
    virtual void placed(const std::string& device_id) = 0;
    virtual void clearPreplaced(const PackedDevices& devices) = 0;
    virtual void rebuild(const PackedDevices& devices) = 0;
    virtual void towarehouse(const PackedDevice& device) = 0;

 protected:
    ~DeviceMgr() = default;
};

}  // namespace interfaces
