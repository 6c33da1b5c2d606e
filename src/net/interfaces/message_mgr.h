#pragma once

namespace interfaces {

// What the advisor wants to say to the player, in its turn.
class MessageMgr {
 public:
    // A message of the table "talk", about a room type for one.
    virtual void add2Message(int talk, int subject) = 0;

 protected:
    ~MessageMgr() = default;
};

}  // namespace interfaces
