#pragma once

#include <optional>

#include "app/map/map_mgr.h"
#include "engine/registration.h"
#include "hospital/happenings.h"

// What all of the first steps were for: the first cure is seen from close by, unless the player has looked
// around. Whoever is well says thank you, the staff is glad, and nobody else speaks meanwhile.
class FirstCure {
 public:
    FirstCure();

    // Somebody may be in treatment by now.
    void watch();
    // The first steps are over: the player sees what they saw before it.
    void leadBack();

 private:
    static void thank(const hospital::StepDone& cure);

    bool is_awaited_ = false;
    std::optional<MapMgr::View> seen_before_;
    engine::Registration cures_, watching_;
};
