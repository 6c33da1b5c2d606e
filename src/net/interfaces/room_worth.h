#pragma once

#include <string>

#include "net/interfaces.h"

namespace interfaces {

// What another room of a type would bring, in words; empty before that is known.
class RoomWorth {
 public:
    virtual std::string ofAnother(int room_type) = 0;

 protected:
    ~RoomWorth() = default;
};

}  // namespace interfaces
