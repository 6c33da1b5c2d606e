#pragma once

#include "engine/widgets/panel.h"

// The race of the unions and its quests, explained over their window.
struct UnionHelpView {
    static void show(engine::Panel& window);
};
