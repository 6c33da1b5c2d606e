#pragma once

#include <string>

#include "framework/value.h"

namespace interfaces {

// What the player's things do for the staff. Pieces of equipment go by the id that each has of its own, their
// attributes by the codes 63001 to 63005.
class Belongings {
 public:
    // What a piece adds to an attribute, and the same as the staff window shows it.
    virtual int getGearBonus(const std::string& piece, int attribute) = 0;
    virtual int getGearAttribute(const std::string& piece, int attribute) = 0;
    // During a visit: what the other player's staff wear.
    virtual void setBagList(const Value& bag) = 0;

 protected:
    ~Belongings() = default;
};

}  // namespace interfaces
