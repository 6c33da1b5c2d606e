#pragma once

#include <string>

namespace interfaces {

// The rooms of the hospital on show, for windows that may outlive them.
class RoomMgr {
 public:
    // The seconds until a room is built or upgraded.
    virtual int getCD(const std::string& room_id) = 0;
    // What was to follow once a builder is free is no longer wanted.
    virtual void forgetBuilder() = 0;

 protected:
    ~RoomMgr() = default;
};

}  // namespace interfaces
