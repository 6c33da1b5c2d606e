#pragma once

namespace interfaces {

// What the advisor wants to say to the player, in its turn.
class Advisor {
 public:
    // A message of the table "talk", about a room type for one.
    virtual void add2Message(int talk, int subject) = 0;

 protected:
    ~Advisor() = default;
};

}  // namespace interfaces
