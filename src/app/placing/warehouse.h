#pragma once

#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// How many places the warehouse has, and how many are free. A room takes one; so do all devices of a type
// together.
class Warehouse : public SessionModule<Warehouse> {
 public:
    // Whoever puts things into it.
    class Owner {
     public:
        virtual int placesTaken() const = 0;
        virtual bool isDeviceStored(int /*type*/) const { return false; }

     protected:
        ~Owner() = default;
    };
    engine::Registration join(Owner& owner);

    // Asks how many places there are.
    void begin();

    int capacity() const { return capacity_; }
    int getRemainingSpace() const;
    // A device of this type would take no place of its own.
    bool isDeviceTakenGrid(int device_type) const;
    bool hasSpaceForDevice(int device_type) const {
        return getRemainingSpace() > 0 || isDeviceTakenGrid(device_type);
    }
    // One more place, for gems.
    void buyPlace();

    engine::Signal<> grown;

 private:
    void onStorage(const Value& answer);
    void onAddStorage(const Value& answer);

    int capacity_ = 2;
    std::vector<Owner*> owners_;
    engine::Registration listening_;
};
