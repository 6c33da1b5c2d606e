#pragma once

#include <optional>
#include <vector>

#include "app/contests/stage_mgr.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"
#include "ui/contests/stage_strip.h"

class EntryBuilding;

// What the player sees of a stage, from its first second to its end: the helicopter, the strip, and what came
// of it.
class StageScreens : public SessionModule<StageScreens> {
 public:
    StageScreens();

 private:
    static void showResult(const StageMgr::Result& result);
    void begin();
    void land(EntryBuilding& pad);
    void end();

    std::optional<StageStrip> strip_;
    engine::Handle<> flying_;
    std::vector<engine::Registration> listening_;
};
