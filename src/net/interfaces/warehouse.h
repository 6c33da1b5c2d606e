#pragma once

namespace interfaces {

// The store of rooms and devices that are not on the map.
class warehouse {
 public:
    virtual int getRemainingSpace() = 0;
    // Whether a device of this type would take no place of its own.
    virtual bool isDeviceTakenGrid(int device_type) = 0;

 protected:
    ~warehouse() = default;
};

}  // namespace interfaces
