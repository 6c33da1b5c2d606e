#pragma once

#include "engine/node.h"
#include "net/interfaces.h"

namespace interfaces {

// Whether the player looks at the hospital, or at something that lies over it.
class Attention {
 public:
    virtual bool seesHospital() const = 0;
    // These words are seen at once; meanwhile nobody else speaks.
    virtual void interrupt(engine::Node& words) = 0;

 protected:
    ~Attention() = default;
};

inline bool seesHospital() {
    const auto* const attention = Services::get<Attention>();
    return !attention || attention->seesHospital();
}

}  // namespace interfaces
