#pragma once

#include "net/interfaces.h"

namespace interfaces {

// The tutorial. While nobody stands behind this, none runs.
class Tutorial {
 public:
    // The first patient is cured, or the hospital has outgrown it.
    virtual bool isOver() = 0;
    // Whether it is past the step that this trigger leads to.
    virtual bool isPast(int trigger) = 0;
    virtual void reachStepOf(int trigger) = 0;
    // Goes on after a login, from the step that the server remembers.
    virtual void goOnFrom(int step) = 0;
    // The coins that the first rooms still take, with those who work in them.
    virtual long long coinsNeeded() = 0;
    // Whether this is one of the first rooms, and isn't there yet.
    virtual bool asksToBuild(int room_type) = 0;

 protected:
    ~Tutorial() = default;
};

inline bool tutorialRuns() {
    auto* const guide = Services::get<Tutorial>();
    return guide && !guide->isOver();
}

}  // namespace interfaces
