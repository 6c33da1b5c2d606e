#pragma once

#include "engine/signal.h"
#include "framework/session.h"

// The player leaves the own hospital: for another one, for the layout editor or with the end of the game, of
// which a phone says nothing once it has put the game aside. What they have ordered is done without them,
// whoever still has to walk for it:
//
//     leaving_ = Leaving::getInstance().begins.listen([this] { ... });
struct Leaving final : SessionModule<Leaving> {
    engine::Signal<> begins;
};
