#pragma once

#include "net/interfaces.h"

namespace interfaces {

// The tutorial. While nobody stands behind this, none runs.
class GuideMgr {
 public:
    // Its last step is done, or the hospital has outgrown it.
    virtual bool isOver() = 0;
    // Whether it is past the step that this trigger leads to.
    virtual bool guideHappen(int trigger) = 0;
    virtual void triggerGuideEvent(int trigger) = 0;
    // Goes on at a step: after a login, or after a change of account.
    virtual void openGuideOnLogin(int step) = 0;
    virtual int getCurrentStep() = 0;
    // What the player is to do instead of tapping something else: shows it and answers true, if the step has
    // such a tip.
    virtual bool showTips() = 0;

 protected:
    ~GuideMgr() = default;
};

inline bool tutorialRuns() {
    auto* const guide = EventDelegate::get<GuideMgr>();
    return guide && !guide->isOver();
}

}  // namespace interfaces
