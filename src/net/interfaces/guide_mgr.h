#pragma once

#include "net/interfaces.h"

namespace interfaces {

// The tutorial. While nobody stands behind this, none runs.
class GuideMgr {
 public:
    // The first patient is cured, or the hospital has outgrown it.
    virtual bool isOver() = 0;
    // Whether it is past the step that this trigger leads to.
    virtual bool guideHappen(int trigger) = 0;
    virtual void triggerGuideEvent(int trigger) = 0;
    // Goes on after a login, from the step that the server remembers.
    virtual void openGuideOnLogin(int step) = 0;
    // The coins that the first rooms still take, with those who work in them.
    virtual long long coinsNeeded() = 0;

 protected:
    ~GuideMgr() = default;
};

inline bool tutorialRuns() {
    auto* const guide = Services::get<GuideMgr>();
    return guide && !guide->isOver();
}

}  // namespace interfaces
